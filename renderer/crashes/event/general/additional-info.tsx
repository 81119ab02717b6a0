import { t } from '../../../texts/texts.ts'
import { Property, ScrollTable, TableCell, TableHeader, Text } from '../../../widgets/screen/screen.ts'
import styles from './general.module.css'

/** Additional data that the game attached to the crash. */
export function AdditionalInfo({ info }: { info: Record<string, string> | null }) {
  const facts = Object.entries(info ?? {})
  if (facts.length === 0) return null
  return (
    <Property name={t('generalTab.label.additionalInfo')}>
      <ScrollTable
        className={styles.info}
        tableHead={() => (
          <tr>
            <TableHeader style={{ width: '30%' }}>{t('generalTab.table.key')}</TableHeader>
            <TableHeader>{t('generalTab.table.value')}</TableHeader>
          </tr>
        )}
        tableContent={() =>
          facts.map(([key, value]) => (
            <tr key={key}>
              <TableCell>
                <Text withShowMore>{key}</Text>
              </TableCell>
              <TableCell>
                <Text withShowMore>{value}</Text>
              </TableCell>
            </tr>
          ))
        }
      />
    </Property>
  )
}
