import type { RefObject } from 'react'

interface FileInputProps {
  /** Opens it: `ref.current?.click()`. */
  ref: RefObject<HTMLInputElement | null>
  onChoose(file: File): void
}

/** Behind a button that asks for a file in its own words. */
export const FileInput = ({ ref, onChoose }: FileInputProps) => (
  <input
    ref={ref}
    type="file"
    hidden
    onChange={({ target }) => {
      const file = target.files?.[0]
      // The same file counts as another choice.
      target.value = ''
      if (file) onChoose(file)
    }}
  />
)
