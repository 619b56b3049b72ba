/*
 * Shows the kit's controls side by side in their variants, as a section of a gallery. `Section`
 * stacks five groups, and several specimens begin with the app's shared control so that the kit's
 * version can be compared with it. The data is made up and the actions do nothing; the only state
 * held here is the text of the search fields. A new variant belongs in the specimen whose title
 * names it, and the title should then be brought up to date.
 */
import { Inbox, Plus } from 'lucide-react'
import { useState } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { SearchField } from '../../../renderer/shared/fields/search-field'
import { TextField } from '../../../renderer/shared/fields/text-field'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { Bone } from '../../../renderer/shared/states/skeleton'
import { Spinner } from '../../../renderer/shared/states/spinner'
import { AGENT_AVATAR_PATHS } from '../faces/agent-avatars'
import { AvatarBubble } from '../faces/avatar-bubble'
import { InitialChip } from '../faces/initial-chip'
import { makeIcon } from '../icons/make-icon'
import { Image } from '../image'
import { FoundationButton, foundationButtonClassName } from './foundation-button'
import { FoundationSearchField, FoundationSelect, FoundationTextarea, FoundationTextInput } from './foundation-fields'
import { FoundationSpinner } from './foundation-spinner'
import { FoundationEmptyState, FoundationIconBox, FoundationSectionCard } from './foundation-surfaces'
import { Skeleton } from './skeleton'
import { Tabs } from './tabs'

/**
 * Icons are wrapped once, at module level. Wrapping them during a render would make a new
 * component type each time, and React would mount the icon anew.
 */
const PlusIcon = makeIcon(Plus)
const InboxIcon = makeIcon(Inbox)
/**
 * `as const` keeps the literal names, which lets each entry pass as a `tone`; a plain array would
 * widen them to `string`.
 */
const TONES = ['amber', 'blue', 'green', 'rose', 'violet', 'zinc'] as const
/**
 * Serves both as the options of the select box and as the tabs of the scrolling strip, which needs
 * enough names to outgrow its `w-80` box.
 */
const REGIONS = ['Nordics', 'Benelux', 'Iberia', 'Alps', 'Baltics', 'Balkans', 'British Isles']
/**
 * A kit button without `onClick` is disabled, so the specimens that must look usable get this
 * empty action.
 */
const ignore = () => {}

export const TITLE = 'Kit controls'

export function Section() {
  return (
    <>
      <Buttons />
      <Fields />
      <TabStrips />
      <Faces />
      <Placeholders />
    </>
  )
}

/**
 * Two buttons are disabled for different reasons: "No action" has no handler and falls back to the
 * preview text, while "Delete" has one and is held back by its own reason. The link calls
 * `foundationButtonClassName` without a look, which resolves to `secondary` and `bar`, the same
 * pair that the shared button above names outright.
 */
function Buttons() {
  return (
    <Specimen title="Buttons: the shared one, then tones, sizes, disabled and a link">
      <Button variant="secondary" size="bar">
        Shared
      </Button>
      <FoundationButton onClick={ignore}>Neutral</FoundationButton>
      <FoundationButton onClick={ignore} tone="primary">
        Primary
      </FoundationButton>
      <FoundationButton onClick={ignore} tone="destructive">
        Destructive
      </FoundationButton>
      <FoundationButton onClick={ignore} size="sm">
        Small
      </FoundationButton>
      <FoundationButton onClick={ignore} size="lg">
        Large
      </FoundationButton>
      <FoundationButton onClick={ignore} iconOnly aria-label="Add">
        <PlusIcon size={16} />
      </FoundationButton>
      <FoundationButton>No action</FoundationButton>
      <FoundationButton onClick={ignore} tone="destructive" disabledReason="Only its owner can delete it">
        Delete
      </FoundationButton>
      <a href="#gallery" className={foundationButtonClassName()}>
        All controls
      </a>
    </Specimen>
  )
}

function Fields() {
  // One text feeds three search fields, so typing in one shows in the others. The archive field
  // gets neither value nor `onChange`: it stays empty and is disabled.
  const [query, setQuery] = useState('')
  // Sets the size alone, so these fields show the default padding. The text area brings a size of
  // its own because it has to be taller.
  const field = { size: 'h-9 w-44' }
  return (
    <>
      <Specimen title="Fields: the shared one, then text, disabled, select and text area">
        <TextField label="Shared" defaultValue="Spring launch" className="w-44" />
        <FoundationTextInput field={field} aria-label="Name" placeholder="Name" />
        <FoundationTextInput field={field} aria-label="Owner" defaultValue="Maren" disabled />
        <FoundationSelect field={field} aria-label="Region">
          {REGIONS.map((region) => (
            <option key={region}>{region}</option>
          ))}
        </FoundationSelect>
        <FoundationTextarea field={{ size: 'h-16 w-56' }} aria-label="Notes" placeholder="Notes" />
      </Specimen>
      <Specimen title="Search: the shared one, then compact, default and disabled">
        <SearchField label="Shared search" placeholder="Search" value={query} onChange={setQuery} />
        <FoundationSearchField
          label="Search people"
          placeholder="Search"
          size="compact"
          value={query}
          onChange={setQuery}
        />
        <FoundationSearchField label="Search boards" placeholder="Search" value={query} onChange={setQuery} />
        <FoundationSearchField label="Search archive" placeholder="Search" />
      </Specimen>
    </>
  )
}

/**
 * In the first strip `trailing` belongs to a tab and holds a count; in the second it belongs to
 * the strip and holds a button. The disabled tab can have a null panel because it can't be opened.
 * The ids of the second strip come from the position, `region-0` to `region-6`, which is enough
 * for a list that doesn't change.
 */
function TabStrips() {
  return (
    <Specimen title="Tabs: with a count, disabled and a divider; scrolling">
      <div className="w-96">
        <Tabs
          ariaLabel="Report"
          tabs={[
            { id: 'summary', label: 'Summary', panel: 'Revenue is up on last week.' },
            { id: 'orders', label: 'Orders', trailing: 12, panel: 'Twelve orders are open.' },
            { id: 'ads', label: 'Ads', disabled: true, disabledReason: 'Connect an ad account first', panel: null },
            { id: 'notes', label: 'Notes', dividerBefore: true, panel: 'No notes yet.' },
          ]}
        />
      </div>
      <div className="ml-8 w-80">
        <Tabs
          scrollable
          ariaLabel="Regions"
          tabs={REGIONS.map((label, index) => ({ id: `region-${index}`, label, panel: `Sales in ${label}` }))}
          trailing={
            <FoundationButton onClick={ignore} size="sm" iconOnly aria-label="Add region">
              <PlusIcon size={16} />
            </FoundationButton>
          }
        />
      </div>
    </Specimen>
  )
}

/**
 * The tones are mapped twice, soft and then vivid, with the same keys. That is fine, since React
 * compares keys within one array and these are separate arrays. The agents' portraits come from
 * the shared list of paths, so a path added there shows up here too; the single `Image` takes the
 * first.
 */
function Faces() {
  return (
    <>
      <Specimen title="Avatars: soft, vivid, sizes, mono and agents">
        {TONES.map((tone) => (
          <AvatarBubble key={tone} label="ML" tone={tone} size="lg" />
        ))}
        {TONES.map((tone) => (
          <AvatarBubble key={tone} label="ML" tone={tone} size="lg" vivid />
        ))}
        {(['sm', 'md', 'xl'] as const).map((size) => (
          <AvatarBubble key={size} label="ML" tone="green" size={size} />
        ))}
        <AvatarBubble label="R" tone="zinc" size="xl" shape="square" mono />
        {AGENT_AVATAR_PATHS.map((path) => (
          <AvatarBubble key={path} label="R" tone="zinc" size="xl" shape="square" imageUrl={path} />
        ))}
        <Image src={AGENT_AVATAR_PATHS[0]} alt="An agent's portrait" width={48} height={55} />
      </Specimen>
      <Specimen title="Initial chips">
        <InitialChip glyph="T" />
        <InitialChip glyph="T" size="rail" color="#31547a" />
        <InitialChip glyph="T" size="dialog" color="#d6af66" />
      </Specimen>
    </>
  )
}

/**
 * Shared and kit placeholders alternate: the shared spinner comes before the kit's, and `Bone`
 * before `Skeleton`. The empty state inside the section card is `embedded` because the card
 * already supplies the frame, whereas the one before it stands alone.
 */
function Placeholders() {
  return (
    <>
      <Specimen title="Spinners and skeletons, each after the shared one">
        <Spinner />
        <FoundationSpinner size="xs" tone="muted" />
        <FoundationSpinner tone="secondary" />
        <FoundationSpinner tone="warning" />
        <FoundationSpinner size="md" label="Loading" />
        <FoundationSpinner variant="working" />
        <Bone className="ml-6 h-4 w-32" />
        <Skeleton className="h-4 w-32" />
        <Skeleton decorative className="size-6 rounded-full" />
      </Specimen>
      <Specimen title="Empty: framed, embedded in a section card; the icon box">
        <FoundationEmptyState
          icon={<InboxIcon />}
          title="No forms yet"
          description="Answers to your forms show up here."
        >
          <FoundationButton onClick={ignore}>New form</FoundationButton>
        </FoundationEmptyState>
        <FoundationSectionCard>
          <FoundationEmptyState surface="embedded" icon={<InboxIcon />} title="No answers yet" />
        </FoundationSectionCard>
        <FoundationIconBox>
          <InboxIcon />
        </FoundationIconBox>
      </Specimen>
    </>
  )
}
