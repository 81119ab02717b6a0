/*
 * Shows the record widgets with sample data on one gallery page: badges, avatars, cards, rows,
 * links, a sortable list and the parts of access groups. The page itself is static, while
 * `BuildName` and `Groups` hold the state that their controlled widgets need. The two dialogs of
 * the groups are drawn through `Shown`, which gives them a stage on the page. Actions that have no
 * effect here receive `nothing`.
 */
import { useState } from 'react'
import type { ReactNode } from 'react'
import { MemoryRouter } from 'react-router'

import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { AffectedUserLink } from '../../corelib/reports/affected-user-link.tsx'
import { Badge as CoreBadge, BadgeSize, BadgeType } from '../../corelib/texts/badge.tsx'
import { Button } from '../../corelib/button.tsx'
import { ExternalLink } from '../../corelib/texts/external-link.tsx'
import { Stage } from '../../stage.tsx'
import { Badge, BadgeStyles } from './badge.tsx'
import { Card } from './card.tsx'
import * as groups from '../channel-group/channel-group.ts'
import { DialogRootElement } from '../dialogs/dialog.tsx'
import { InitialAvatar } from './initial-avatar.tsx'
import { ListItem } from './list-item.tsx'
import { SortableList } from './sortable-list.tsx'

/**
 * Stands in for callbacks. Some widgets look or behave differently as soon as they get a handler:
 * an avatar turns into a button and a row becomes clickable.
 */
const nothing = () => {}

/**
 * The keys are names in `BadgeStyles` and the values are sample texts. `Object.entries` types its
 * keys as plain strings, so the lookup on the page casts them back to the keys of this object; a
 * key added here therefore needs a class of the same name in `BadgeStyles`.
 */
const states = {
  base: 'Archived',
  green: 'Connected',
  yellow: 'Upcoming',
  red: 'exit code: 3',
  blue: 'BETA',
  deepBlue: 'Open',
} as const

/**
 * Used twice on the page, for round avatars with one letter and for square ones with the full
 * text, so that both shapes can be compared size by size.
 */
const sizes = ['sm', 'md', 'lg'] as const

/**
 * The router keeps its location in memory, so following a router link in an example leaves the
 * address of the gallery alone. The core badges are drawn for each pair of size and type by going
 * through both enums. One of the rows has a subtitle of 0, to show that a zero is displayed and
 * not taken for a missing subtitle.
 */
export default function RecordsPage() {
  return (
    <MemoryRouter>
      <Section title="Badges" note="The hub’s own states are dark grounds with light text.">
        <Row>
          {Object.entries(states).map(([style, text]) => (
            <Example key={style} name={style}>
              <Badge className={BadgeStyles[style as keyof typeof states]}>{text}</Badge>
            </Example>
          ))}
        </Row>
        <Row>
          {Object.values(BadgeSize).flatMap((size) =>
            Object.values(BadgeType).map((type) => (
              <Example key={`${size}${type}`} name={`${type}, ${size}`}>
                <CoreBadge label="Resolved" type={type} size={size} />
              </Example>
            )),
          )}
        </Row>
      </Section>
      <Section title="Avatars" note="Round for people, square for studios.">
        <Row>
          {sizes.map((size) => (
            <Example key={size} name={size}>
              <InitialAvatar name="tamsin" size={size} />
            </Example>
          ))}
          {sizes.map((size) => (
            <Example key={size} name={`square, ${size}`}>
              <InitialAvatar name="qu" concatName={false} isCircle={false} size={size} onClick={nothing} />
            </Example>
          ))}
          <Example name="in any colour">
            <div style={{ display: 'flex', gap: 8 }}>
              {['TQ', 'OM', 'IV', 'PH', 'BO'].map((name) => (
                <InitialAvatar key={name} name={name} concatName={false} isRandomColor />
              ))}
            </div>
          </Example>
        </Row>
      </Section>
      <Section title="Cards, rows and links">
        <Row align="start">
          <div style={{ width: 300 }}>
            <Card
              headerTitle="Nightly"
              body="Builds of every night, for the whole studio"
              footer="128 subscribers"
            />
          </div>
          <div style={{ width: 300 }}>
            <Card body="Only a body" />
          </div>
        </Row>
        <div style={{ width: 480 }}>
          <ListItem
            avatarName="TQ"
            title="Tamsin Quirrel"
            subtitle="tamsin@quarry.example"
            rightComponent={<Button buttonVariant="link">Remove</Button>}
          />
          <ListItem title="Launch arguments" subtitle={0} onClick={nothing} />
        </div>
        <Row align="center">
          <ExternalLink to="/versions">Inside the page</ExternalLink>
          <AffectedUserLink computerName="WORKSTATION-02" userName="pell" userId="device-7" gameId="ferrow" />
          <AffectedUserLink computerName="WORKSTATION-03" gameId="ferrow" />
        </Row>
      </Section>
      <Section title="Sortable list" note="By the handle, with the pointer or with space and the arrow keys.">
        <BuildName />
      </Section>
      <Section title="Access groups">
        <Groups />
      </Section>
    </MemoryRouter>
  )
}

function BuildName() {
  // The list wants objects with an `id`, so the four words are wrapped; each id is also the text
  // of its tag and must be unique. `setParts` can serve as `onChange` directly, because the list
  // hands over the whole array in its new order.
  const [parts, setParts] = useState(['Version', 'Platform', 'Configuration', 'Date'].map((id) => ({ id })))
  return (
    <SortableList
      items={parts}
      onChange={setParts}
      renderItem={({ id }) => (
        <SortableList.Item id={id}>
          <SortableList.DragHandle />
          {id}
        </SortableList.Item>
      )}
    />
  )
}

/**
 * The stage passes an element to its child function, and the context hands it on to the dialog
 * inside. Each use has a stage and a height of its own, so the edit dialog and the delete dialog
 * can be open on the page together.
 */
const Shown = ({ children, height }: { children: ReactNode; height: number }) => (
  <Stage height={height}>
    {(element) => <DialogRootElement.Provide value={element}>{children}</DialogRootElement.Provide>}
  </Stage>
)

/**
 * The search text and the group name are state because their fields are controlled: without an
 * update in `onChange`, React would put the old value back after each key. The search does not
 * filter the two sample groups, and editing the name does not rename the first one. The
 * description stays empty on purpose of the example, next to its error message.
 */
function Groups() {
  const [name, setName] = useState('Certification')
  const [search, setSearch] = useState('')
  return (
    <>
      <groups.SearchBar
        value={search}
        onChange={({ target }) => setSearch(target.value)}
        placeholder="Search a group"
      />
      <groups.ChannelGroupShell>
        <groups.ChannelGroupList>
          <groups.ChannelGroupItem
            title="Certification"
            description="Everybody who submits builds to the platform holders, and who answers their questions"
            memberBadge={<Badge className={BadgeStyles.base}>12 members</Badge>}
            isAdmin
          />
          <groups.ChannelGroupItem
            title="Translation partners"
            memberBadge={<groups.TotalSelected total={0} />}
          />
        </groups.ChannelGroupList>
        <groups.AddNewGroupButton />
        <groups.AddNewGroupButton disabled />
      </groups.ChannelGroupShell>
      <Row align="center">
        <groups.User initialName="Tamsin Quirrel" />
        <groups.BuildChannelName name="Nightly" />
        <groups.TotalSelected total={3} />
        <groups.RoleBadge isPowerUser>Admin</groups.RoleBadge>
        <groups.RoleBadge>User</groups.RoleBadge>
        <groups.TextButton>Select all</groups.TextButton>
        <groups.EditButton />
        <groups.DeleteButton />
      </Row>
      <groups.AddNewGroupSection />
      <Shown height={420}>
        <groups.ChannelGroupAddEditModal
          title="Edit group"
          onClose={nothing}
          middleContent={
            <>
              <groups.InputGroupName value={name} onChange={({ target }) => setName(target.value)} />
              <groups.InputGroupDescription
                value=""
                onChange={nothing}
                errorMessage="A group needs a description"
              />
            </>
          }
          bottomContent={
            <groups.ActionWrapper>
              <groups.SubmitButton>Save Changes</groups.SubmitButton>
              <groups.CancelButton />
            </groups.ActionWrapper>
          }
        />
      </Shown>
      <Shown height={300}>
        <groups.ChannelGroupDeleteConfirmation
          channelGroupName="Certification"
          onClose={nothing}
          onDelete={nothing}
        />
      </Shown>
    </>
  )
}
