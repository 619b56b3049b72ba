/*
 * Shows the controls for picking one thing among several, together with filters and pills. The
 * option lists are constants outside the components, while the current choice lives in React
 * state: the span in Section, the active tab in each TabsExample. A pick goes from the control to
 * the setter and comes back as a prop.
 */
import { useState } from 'react'
import { FilterChip, SetFilterChip } from '../shared/controls/chips'
import { Pill } from '../shared/controls/pill'
import { SegmentedRadio } from '../shared/controls/segmented-radio'
import { SegmentedTabs } from '../shared/controls/segmented-tabs'
import { TONE_CLASS, type Tone } from '../shared/controls/tone-class'
import { Specimen } from '../shared/gallery/specimen'
import { CallIcon } from '../shared/icons/call-icon'

/**
 * The last option carries a reason, so the group shows a held-back choice among available ones.
 */
const SPANS = [
  { value: 'week', label: 'Week' },
  { value: 'month', label: 'Month' },
  { value: 'quarter', label: 'Quarter' },
  { value: 'year', label: 'Year', disabledReason: 'This workspace is three months old.' },
]
/**
 * The label here is a picture, so name supplies the words that SPANS has in its labels.
 */
const LAYOUTS = [
  { value: 'cards', name: 'Cards', label: <CallIcon name="layoutGrid" className="size-4" /> },
  { value: 'table', name: 'Table', label: <CallIcon name="layoutRows" className="size-4" /> },
]
/**
 * Each entry shows a different mix: an icon, a trailing count, a reason for being held back, or
 * only a label. The ids also end up in DOM ids and in the panel's text.
 */
const TABS = [
  { id: 'list', label: 'List', icon: <CallIcon name="squareCheck" className="size-3.5" /> },
  { id: 'mentions', label: 'Mentions', trailing: 4 },
  { id: 'timeline', label: 'Timeline', disabledReason: 'A list without dates has no timeline.' },
  { id: 'brief', label: 'Brief' },
]
/**
 * Object.keys is typed as string[], hence the cast. A tone added to TONE_CLASS gets a pill without
 * a change here.
 */
const TONES = Object.keys(TONE_CLASS) as Tone[] // Keys of a constant.

export const TITLE = 'Choices'

/**
 * Only the span group can be changed. The layout group has a fixed value and an empty handler, so
 * it stays on cards.
 */
export function Section() {
  const [span, setSpan] = useState('week')
  return (
    <div className="grid gap-6 md:grid-cols-2">
      <Specimen title="tabs over a page">
        <TabsExample appearance="underline" />
      </Specimen>
      <Specimen title="tabs inside a card">
        <TabsExample appearance="pill" />
      </Specimen>
      <Specimen title="segments">
        <SegmentedRadio label="Span" options={SPANS} value={span} onChange={setSpan} />
        <SegmentedRadio label="Layout" options={LAYOUTS} value="cards" onChange={() => {}} />
      </Specimen>
      <Specimen title="filters: offered, open, set">
        <FilterChip>
          Due
          <CallIcon name="chevronDown" />
        </FilterChip>
        <FilterChip aria-expanded>
          Status
          <CallIcon name="chevronDown" />
        </FilterChip>
        <SetFilterChip icon={<CallIcon name="user" />} removeLabel="Remove Mine" onRemove={() => {}}>
          Mine
        </SetFilterChip>
      </Specimen>
      <Specimen title="pills in every tone">
        {TONES.map((tone) => (
          <Pill key={tone} tone={tone}>
            {tone}
          </Pill>
        ))}
      </Specimen>
    </div>
  )
}

/**
 * Each example holds its own active tab, so switching one leaves the other alone. There is one
 * panel element, and its id, label and text follow the active tab.
 */
function TabsExample({ appearance }: { appearance: 'underline' | 'pill' }) {
  const [activeId, setActiveId] = useState('list')
  // Used for both the tabs and the panel so that the two agree. The appearance is in the id
  // because both examples are on one page with the same tabs: "list" gives underline-panel-list in
  // one and pill-panel-list in the other.
  const panelDomId = (id: string) => `${appearance}-panel-${id}`
  return (
    <div className="w-full">
      <SegmentedTabs
        tabs={TABS}
        activeId={activeId}
        onChange={setActiveId}
        ariaLabel={`Views, ${appearance}`}
        tabDomId={(id) => `${appearance}-tab-${id}`}
        panelDomId={panelDomId}
        appearance={appearance}
      />
      <div
        role="tabpanel"
        id={panelDomId(activeId)}
        aria-labelledby={`${appearance}-tab-${activeId}`}
        className="py-3 text-secondary"
      >
        What “{activeId}” holds.
      </div>
    </div>
  )
}
