import type { RefObject } from 'react'

interface FileInputProps {
  /** Open the file dialog with `ref.current?.click()`. */
  ref: RefObject<HTMLInputElement | null>
  onChoose(file: File): void
}

/** A hidden file input, to be opened by a button with its own label. */
export const FileInput = ({ ref, onChoose }: FileInputProps) => (
  <input
    ref={ref}
    type="file"
    hidden
    onChange={({ target }) => {
      const file = target.files?.[0]
      // Without this, choosing the same file again would fire no event.
      target.value = ''
      if (file) onChoose(file)
    }}
  />
)
