/*
 * Shows text fields, ticks, radios and setting rows, mixing samples that work with samples that
 * are fixed. The working ones read from four pieces of state in Section and write back through its
 * setters, so they can be tried by hand. The fixed ones are held back, start from a default value,
 * or have an empty handler.
 */
import { useState } from 'react'
import { SettingRow, SwitchRow } from '../shared/controls/setting-row'
import { FormError } from '../shared/fields/form-error'
import { SearchField } from '../shared/fields/search-field'
import { TextField } from '../shared/fields/text-field'
import { RadioButton, TickBox } from '../shared/fields/tick-box'
import { Specimen } from '../shared/gallery/specimen'

/**
 * Given to the tick box and the radio that are held back. The text field and the switch row are
 * held back with a plain disabled instead.
 */
const WHY = 'Only people who manage the workspace can change this.'

export const TITLE = 'Fields'

/**
 * Each piece of state belongs to one sample or group, so trying one doesn't move another. Fields
 * with a defaultValue keep their own text and need no state here.
 */
export function Section() {
  // The setter is passed directly as onChange, so SearchField has to hand over the new text and
  // not a DOM event.
  const [search, setSearch] = useState('')
  // Drives the meeting reminders row only; the other two switch rows have fixed values.
  const [isOn, setIsOn] = useState(true)
  const [ticked, setTicked] = useState(true)
  // One string holds the choice for the whole group, so two radios can't both be checked. At
  // "week" the comparison is true for week and false for month, and picking month swaps them. The
  // held-back radio shares the group's name but is fixed as unchecked.
  const [radio, setRadio] = useState('week')
  return (
    <div className="grid gap-6 md:grid-cols-2">
      <Specimen title="fields with labels">
        <div className="grid w-full max-w-80 gap-4">
          <TextField label="Name" defaultValue="Autumn fair" />
          <TextField label="Folder" placeholder="Pick a folder" />
          <TextField label="Address" defaultValue="fair@" error="This isn't a full email address." />
          <TextField label="Workspace" defaultValue="Harbour team" disabled />
          <SearchField label="Search tasks" placeholder="Search" value={search} onChange={setSearch} />
          <FormError>Couldn't save the list. Try again.</FormError>
        </div>
      </Specimen>
      <div className="grid content-start gap-6">
        <Specimen title="ticks: one that can be changed, one held back">
          <TickBox checked={ticked} onChange={setTicked}>
            Send a summary
          </TickBox>
          <TickBox checked onChange={() => {}} disabledReason={WHY}>
            Share it with everyone
          </TickBox>
        </Specimen>
        <Specimen title="radios: the arrow keys move between them">
          {['week', 'month'].map((span) => (
            <RadioButton key={span} name="span" checked={radio === span} onChange={() => setRadio(span)}>
              Every {span}
            </RadioButton>
          ))}
          <RadioButton name="span" checked={false} onChange={() => {}} disabledReason={WHY}>
            Never
          </RadioButton>
        </Specimen>
        <Specimen title="setting rows">
          <div className="w-full rounded-card border border-border bg-surface">
            <SwitchRow
              label="Meeting reminders"
              line="A card comes up a minute before a meeting starts."
              checked={isOn}
              onChange={setIsOn}
            />
            <SwitchRow label="Open Vemra at login" checked={false} onChange={() => {}} />
            <SwitchRow
              label="Record video"
              line="Your workspace records sound only."
              checked
              disabled
              onChange={() => {}}
            />
            <SettingRow label="Version" controls="0.1.0" />
          </div>
        </Specimen>
      </div>
    </div>
  )
}
