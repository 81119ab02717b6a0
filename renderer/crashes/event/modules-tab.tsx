import type { CrashModule } from '../../../shared/api/crash-events/records.ts'
import { cutLongPath, cutLongText } from '../../foundation/helpers/helpers.ts'
import { ScrollTable, TableCell, TableHeader } from '../../widgets/screen/screen.ts'
import styles from './event.module.css'

/** The modules that were loaded when the game crashed. */
export const ModulesTab = ({ modules }: { modules: readonly CrashModule[] }) => (
  <ScrollTable
    className={styles.modules}
    isTableDataExist={modules.length > 0}
    tableHead={() => (
      <tr>
        <TableHeader className={styles.module}>Modules</TableHeader>
        <TableHeader className="isTertiary" style={{ width: 136 }}>
          Version
        </TableHeader>
        <TableHeader className={styles.address}>Address</TableHeader>
        <TableHeader className="isSecondary" style={{ width: 112 }}>
          Memsize
        </TableHeader>
        <TableHeader>Path</TableHeader>
      </tr>
    )}
    tableContent={() =>
      modules.map(({ module, version, address, memsize, path }, at) => (
        <tr key={at}>
          <TableCell>{cutLongText(module)}</TableCell>
          <TableCell className="isTertiary">{cutLongText(version)}</TableCell>
          <TableCell className={styles.address}>{cutLongText(address)}</TableCell>
          <TableCell className="isSecondary">{cutLongText(memsize)}</TableCell>
          <TableCell className={styles.path}>
            <bdi>{cutLongPath(path)}</bdi>
          </TableCell>
        </tr>
      ))
    }
  />
)
