import clsx from 'clsx'
import { useEffect, useId, useState } from 'react'
import type { ReactNode } from 'react'

import { ErrorMessage } from './field.tsx'
import { FormLabel } from './form-label.tsx'
import styles from './input.module.css'
import { SelectControl } from './select-control.tsx'
import type { SelectControlProps, SelectOption } from './select-control.tsx'

export { defaultSelectOptionValue, LoadMoreOption, MenuPosition, OptionComponent } from './select-control.tsx'

export const generateOption = <Label, Value>(label: Label, value: Value) => ({ label, value })

interface SelectInputProps<Option> extends SelectControlProps<Option> {
  label?: ReactNode
  /** Behind an information icon after the label. */
  tooltipInfoLabel?: ReactNode
  /** Draws the menu over the whole page, so that nothing cuts it off. */
  isPortal?: boolean
  noBorder?: boolean
  errorMessage?: ReactNode
}

export function SelectInput<Option extends SelectOption>(props: SelectInputProps<Option>) {
  const { label, required, tooltipInfoLabel, isPortal, noBorder, errorMessage, className, ...control } = props
  const ownId = useId()
  const portal = useSelectPortal(isPortal && !control.creatableSelect)
  const inputId = control.inputId ?? `${ownId}-input`
  return (
    <div
      className={clsx(
        'commonSelectWrapper selectInputContainer',
        errorMessage && 'hasError',
        noBorder && !control.creatableSelect && 'noBorder',
        className,
      )}
    >
      {label && (
        <FormLabel
          fieldId={inputId}
          label={label}
          required={required}
          info={control.id ? tooltipInfoLabel : undefined}
        />
      )}
      <SelectControl {...control} inputId={inputId} {...(portal && { menuPortalTarget: portal })} />
      <div className={styles.helperTextContainer} role="alert">
        {errorMessage && <ErrorMessage message={errorMessage} />}
      </div>
    </div>
  )
}

/** Each select has an element of its own in the body, for as long as it needs one. */
function useSelectPortal(isNeeded: boolean | undefined): HTMLElement | null {
  const [portal, setPortal] = useState<HTMLElement | null>(null)
  useEffect(() => {
    if (!isNeeded) return
    const element = document.createElement('div')
    element.className = 'selectPortal'
    document.body.append(element)
    const show = (shown: HTMLElement | null) => setPortal(shown)
    show(element)
    return () => {
      element.remove()
      show(null)
    }
  }, [isNeeded])
  return portal
}
