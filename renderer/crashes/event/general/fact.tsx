import { cutLongText } from '../../../foundation/helpers/helpers.ts'
import { useCorelibState } from '../../../foundation/hooks/hooks.ts'
import { Property } from '../../../widgets/screen/screen.ts'
import { OutsideLink } from '../outside-link.tsx'

interface FactProps {
  name: string
  /** The path of a page in the web console with more details, relative to the backend's base URL. */
  consolePage?: string | false
  children: string | null | undefined
}

export function Fact({ name, consolePage, children }: FactProps) {
  const { baseUrl } = useCorelibState().corelibState
  const text = children ? cutLongText(children) : undefined
  return (
    <Property name={name}>
      {text && consolePage ? <OutsideLink to={`${baseUrl}${consolePage}`}>{text}</OutsideLink> : text}
    </Property>
  )
}
