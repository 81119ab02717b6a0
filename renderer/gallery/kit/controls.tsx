/*
 * Shows choices, fields, menus and a tooltip in fixed states side by side. The examples are plain
 * markup with constant props, and `ShownAs` wraps those that should look hovered or focused
 * without a pointer or keyboard. Menu panels are rendered directly, without the button that would
 * open them. The tooltip is the exception: it sends itself a mouse event once it is mounted.
 */
import { useEffect, useRef } from 'react'

import { PopupTooltip } from '../../foundation/overlay/overlay.ts'
import { CopyIcon, EditIcon, FolderIcon, TrashCanIcon } from '../../icons/core/core-icons.ts'
import { Checkbox, CheckboxIndeterminate, CheckboxLoadingValue } from '../../widgets/app/choices/checkbox.tsx'
import { DropdownItem as MenuItem } from '../../widgets/app/menus/dropdown-menu.tsx'
import { InputGroup, InputGroupStyles } from '../../widgets/app/fields/input-group.tsx'
import { ErrorMessage, Input, InputLabel, InputStyles } from '../../widgets/app/fields/input.tsx'
import { Radio } from '../../widgets/app/choices/radio.tsx'
import { SelectInput } from '../../widgets/app/selects/select-input.tsx'
import { Switch } from '../../widgets/app/choices/switch.tsx'
import {
  DropdownCheckboxItem,
  DropdownContent,
  DropdownItem,
  DropdownLabel,
} from '../../widgets/corelib/menus/dropdown.tsx'
import { Input as FormInput } from '../../widgets/corelib/fields/form-input.tsx'
import { SearchInput } from '../../widgets/corelib/search/search-input.tsx'
import { TextArea } from '../../widgets/corelib/fields/text-area.tsx'
import { ShownAs } from '../../widgets/shown-as.tsx'
import { Example, Row, Section } from '../sheet.tsx'

/**
 * Stands in where a field gets a fixed `value` and a change handler. Nothing stores what is typed,
 * so the value passed in stays the same.
 */
const nothing = () => {}

/**
 * The `name` of an `Example` is only its caption, so "off" and "disabled" can occur several times.
 * The `name` of a `Radio` is different: HTML treats radio buttons with the same name as one group,
 * where choosing one clears the others, so each has its own. The checkboxes and switches have no
 * visible label, and `aria-label` names them instead.
 */
export const ChoiceExamples = () => (
  <Section title="Choices">
    <Row>
      <Example name="off">
        <Checkbox aria-label="Off" />
      </Example>
      <Example name="focus">
        <ShownAs state="focus">
          <Checkbox aria-label="Focus" />
        </ShownAs>
      </Example>
      <Example name="checked">
        <Checkbox value aria-label="Checked" />
      </Example>
      <Example name="partly">
        <Checkbox value={CheckboxIndeterminate} aria-label="Partly" />
      </Example>
      <Example name="loading">
        <Checkbox value={CheckboxLoadingValue} aria-label="Loading" />
      </Example>
      <Example name="disabled">
        <Checkbox disabled aria-label="Disabled" />
      </Example>
      <Example name="checked, disabled">
        <Checkbox value disabled aria-label="Checked, disabled" />
      </Example>
      <Example name="off">
        <Radio name="off" />
      </Example>
      <Example name="chosen">
        <Radio name="chosen" checked />
      </Example>
      <Example name="disabled">
        <Radio name="disabled" disabled />
      </Example>
      <Example name="off">
        <Switch aria-label="Off" />
      </Example>
      <Example name="on">
        <Switch defaultChecked aria-label="On" />
      </Example>
      <Example name="disabled">
        <Switch disabled aria-label="Disabled" />
      </Example>
    </Row>
  </Section>
)

/**
 * The counters are written by hand and are not worked out from the text: "Release can" has 11
 * characters and "Nightly" has 7, so a new sample text needs a new `count`. Fields that get
 * `defaultValue` start with that text, while those with `value` are given a constant. With
 * `part="input"`, the state is meant for the input inside the field, not for the whole field with
 * its label. The select has an empty list of options and shows only the value it is given.
 */
export const Fields = () => (
  <Section title="Fields">
    <div className="kitFields">
      <Input inputLabel={<InputLabel label="Empty" />} inputProps={{ placeholder: 'Enter version name' }} />
      <ShownAs state="hover" part="input">
        <Input
          inputLabel={<InputLabel label="Hover" />}
          inputProps={{ defaultValue: 'Release candidates' }}
        />
      </ShownAs>
      <ShownAs state="focus" part="input">
        <Input
          inputLabel={<InputLabel label="Focus" count={11} maxLength={80} />}
          inputProps={{ defaultValue: 'Release can' }}
        />
      </ShownAs>
      <Input
        inputLabel={<InputLabel label="Channel name" required count={7} maxLength={80} />}
        inputProps={{ defaultValue: 'Nightly', className: InputStyles.hasError }}
        helperText={<ErrorMessage message="This name is already taken." />}
      />
      <Input
        inputLabel={<InputLabel label="Disabled" />}
        inputProps={{ defaultValue: 'Ferrow Isle' }}
        disabled
      />
      <FormInput label="Password" type="password" value="harbour-21" onChange={nothing} />
      <FormInput label="Number with unit" value="40" onChange={nothing} unitHelper="MB/s" />
      <SelectInput label="Select" options={[]} value={{ label: 'Windows (x64)' }} />
      <SearchInput label="Search" value="harbour" />
      <div>
        <InputLabel label="Folder, 36" />
        <InputGroup className={InputGroupStyles.height36px}>
          <FolderIcon size={16} />
          <span>D:\builds\ferrow\nightly</span>
        </InputGroup>
      </div>
      <div className="kitWide">
        <TextArea
          label="Release notes"
          value="Tide solver sleeps later; docks no longer drop their hulls."
          onChange={nothing}
          maxLength={200}
        />
      </div>
    </div>
  </Section>
)

/** Opens by itself, as if its anchor were hovered. */
function OpenTooltip() {
  // The anchor's `data-for` and the tooltip's `id` must stay the same text, as that is what ties
  // the two together.
  const anchor = useRef<HTMLDivElement>(null)
  // React runs the effects of children before those of their parent, so the tooltip inside has
  // finished its own mount effects when this event is sent. The event has to bubble to reach
  // listeners placed higher up in the document. `dispatchEvent` returns a boolean, and `void`
  // discards it because an effect may return only a cleanup function or nothing. The empty list
  // keeps it to mounting; strict mode in development runs it twice.
  useEffect(() => void anchor.current?.dispatchEvent(new MouseEvent('mouseover', { bubbles: true })), [])
  return (
    <div ref={anchor} className="kitTip" data-for="kitTip">
      Nightly
      <PopupTooltip id="kitTip" place="bottom" className="kitBubble">
        Subscribe to the channel to access the contents.
      </PopupTooltip>
    </div>
  )
}

/** The panels of both kits' menus, as they look when they are open. */
export const Menus = () => (
  <Section title="Menus and tooltips">
    <Row align="start">
      <Example name="actions">
        <DropdownContent className="kitPanel">
          <MenuItem>
            <EditIcon size={16} />
            Rename
          </MenuItem>
          <ShownAs state="hover">
            <MenuItem>
              <CopyIcon size={16} />
              Copy link
            </MenuItem>
          </ShownAs>
          <MenuItem disabled>
            <FolderIcon size={16} />
            Open folder
          </MenuItem>
          <MenuItem isDestructive>
            <TrashCanIcon size={16} />
            Uninstall
          </MenuItem>
        </DropdownContent>
      </Example>
      <Example name="many">
        <DropdownContent className="kitPanel">
          <DropdownLabel label="Platform" />
          <DropdownCheckboxItem label="All" indeterminate />
          <ShownAs state="hover">
            <DropdownCheckboxItem label="Windows (x64)" checked />
          </ShownAs>
          <DropdownCheckboxItem label="PlayStation 5" checked />
          <DropdownCheckboxItem label="Android" />
        </DropdownContent>
      </Example>
      <Example name="one">
        <DropdownContent className="kitPanel">
          <DropdownItem isSelected>Newest</DropdownItem>
          <ShownAs state="hover">
            <DropdownItem>Name</DropdownItem>
          </ShownAs>
          <DropdownItem>Largest file size</DropdownItem>
          <DropdownItem>Queued</DropdownItem>
        </DropdownContent>
      </Example>
      <Example name="tooltip">
        <OpenTooltip />
      </Example>
    </Row>
  </Section>
)
