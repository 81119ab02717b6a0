import { Badge, BadgeSize, BadgeStyles, Button } from '../../widgets/screen/screen.ts'

const labels = { all: 'All', regular: 'Regular Builds', smart: 'Smart Builds' } as const
export type BuildKind = keyof typeof labels

const kinds = Object.keys(labels) as BuildKind[]

interface KindFilterProps {
  kind: BuildKind
  onChoose(kind: BuildKind): void
}

/** Buttons to show all builds of a version, or only regular or smart ones. */
export const KindFilter = ({ kind, onChoose }: KindFilterProps) =>
  kinds.map((name) => (
    <Button
      key={name}
      buttonSize="small"
      buttonVariant={name === kind ? 'secondary' : 'text'}
      isPressed={name === kind}
      onClick={() => onChoose(name)}
    >
      {labels[name]}
      {name === 'smart' && (
        <>
          {' '}
          <Badge size={BadgeSize.xs} className={BadgeStyles.blue} label="BETA" />
        </>
      )}
    </Button>
  ))
