import { type ReactNode, useEffect, useId, useMemo, useRef, useState } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { TextField } from '../../../../renderer/shared/fields/text-field'
import { Specimen } from '../../../../renderer/shared/gallery/specimen'
import { WebPartRoot } from '../../../kit/web-part-root'
import { monthLabel } from '../../contract/board-days'
import { useBoardFetch } from '../../contract/board-fetch'
import type { BoardEditor } from '../editing/board-editor'
import { readTypedValue } from '../editing/typed-values'
import { useLeadershipBoardEditing } from '../editing/use-leadership-board-editing'
import { compareHeaderOfPayload, drawnFromAnswer } from '../months/board-month'
import { type CompareChoice, compareChoiceValue } from '../months/compare-choice'
import { readBoardMonth } from '../months/read-board-month'
import type { CompareSection } from '../months/use-compare-section'
import { useSavedBoardCompare } from '../months/use-saved-board-compare'
import { type OverrideRowEntity, type OverrideTarget, targetIdOf } from '../overrides/leadership-override'
import { type DrawnMonth, leadershipBoardEditingOf, leadershipBoardViewOf } from '../payload/leadership-payload'
import { applyBoardBaselines } from '../view/board-baselines'
import { SavedBoardFrame } from './saved-board-frame'
import { SAMPLE_DASHBOARD_ID, SAMPLE_SOURCE, SAMPLE_SPEC_BODY } from './saved-board-server'

export const TITLE = 'A saved leadership board'

const READS = { specBody: SAMPLE_SPEC_BODY, controls: null }
const CHOICES: readonly { readonly label: string; readonly choice: CompareChoice }[] = [
  { label: 'Last month', choice: { kind: 'last-month' } },
  { label: 'Last year', choice: { kind: 'last-year' } },
  { label: 'Last quarter', choice: { kind: 'last-quarter' } },
  { label: 'October to December', choice: { kind: 'range', from: '2025-10', to: '2025-12' } },
]

export function Section() {
  return (
    <WebPartRoot className="grid gap-8">
      <SavedBoardFrame>{(payload) => <PlainBoard served={payload} />}</SavedBoardFrame>
    </WebPartRoot>
  )
}

/** Everything that can be done with a saved board, in plain fields. */
function PlainBoard({ served }: { readonly served: unknown }) {
  const month = useMonth(served)
  const view = useMemo(() => leadershipBoardViewOf(month.payload), [month.payload])
  const editing = useMemo(() => leadershipBoardEditingOf(month.payload), [month.payload])
  const header = useMemo(() => compareHeaderOfPayload(month.payload), [month.payload])
  const compare = useSavedBoardCompare({
    ...{ header, source: SAMPLE_SOURCE, reads: READS },
    dashboardId: SAMPLE_DASHBOARD_ID,
  })
  const { view: drawn, editor, busy } = useLeadershipBoardEditing(view, editing, compare.markStored)
  if (!drawn) return null
  const compared = applyBoardBaselines(drawn, { kpis: compare.tiles.baseline, waterfall: compare.waterfall.baseline })
  const clients = drawn.clients.rows.map(({ clientId, name }) => ({ key: clientId, name }))
  const people = drawn.roster.rows.map(({ key, person }) => ({ key, name: person }))
  return (
    <>
      <Specimen title="Month">
        <Choice
          label="Month"
          value={drawn.header.month}
          options={(drawn.header.months ?? []).map((each) => ({ value: each, label: monthLabel(each) }))}
          onChoose={month.choose}
          disabled={busy}
        />
        <p role="status">{month.problem ?? (busy ? 'Saving…' : 'Everything is saved.')}</p>
      </Specimen>
      <Specimen title="Figures">
        <CompareWith section={compare.tiles} />
        {compared.kpis.map(({ key, label, figure, changeNote }) => (
          <p key={key}>
            {label}: <strong>{figure.text}</strong> {figure.change?.text ?? changeNote}
          </p>
        ))}
      </Specimen>
      {editor && (
        <Specimen title="Changes">
          <Rows editor={editor} entity="client" rows={clients} field="retainerPerMonth" noun="Retainer" />
          <Rows editor={editor} entity="roster" rows={people} field="accountsPlanned" noun="Planned accounts" />
          <Field
            editor={editor}
            target={{ entity: 'assumption', key: 'fixedOpex', field: 'value' }}
            label="Fixed OPEX"
          />
          <Button onClick={editor.addClient}>Add a client</Button>
          <Button onClick={editor.copyTodayToPlanned}>Copy today to planned</Button>
          <Button onClick={() => editor.resetRows('roster')}>Reset the roster</Button>
          {drawn.removed.map((row) => (
            <Button key={row.key} onClick={() => editor.restoreRow(row)}>
              Restore {row.name}
            </Button>
          ))}
          <p aria-live="polite">{editor.announcement}</p>
        </Specimen>
      )}
    </>
  )
}

/** The month that came with the board, or another one that was picked since. */
function useMonth(served: unknown) {
  const send = useBoardFetch()
  const [picked, setPicked] = useState<string | null>(null)
  const [read, setRead] = useState<DrawnMonth | null>(null)
  const [problem, setProblem] = useState<string | null>(null)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new read of the board outdates its other months.
  useEffect(() => {
    if (picked === null) return
    const { signal, abort } = abortable()
    setProblem(`Reading ${monthLabel(picked)}…`)
    const place = { month: picked, source: SAMPLE_SOURCE, dashboardId: SAMPLE_DASHBOARD_ID, reads: READS }
    readBoardMonth({ ...place, signal, send }).then(
      (bound) => {
        if (signal.aborted) return
        setRead(drawnFromAnswer(bound, SAMPLE_SOURCE, picked))
        setProblem(null)
      },
      (error: unknown) => !signal.aborted && setProblem(String(error)),
    )
    return abort
  }, [picked, served])
  return { payload: read?.kind === 'board' ? read.data : served, problem, choose: setPicked }
}

function abortable() {
  const controller = new AbortController()
  return { signal: controller.signal, abort: () => controller.abort() }
}

function CompareWith({ section }: { readonly section: CompareSection }) {
  const valueOf = (choice: CompareChoice) => compareChoiceValue(choice) ?? ''
  return (
    <Choice
      label="Compare with"
      value={valueOf(section.choice)}
      options={CHOICES.map(({ label, choice }) => ({ label, value: valueOf(choice) }))}
      onChoose={(value) => {
        const chosen = CHOICES.find(({ choice }) => valueOf(choice) === value)
        if (chosen) section.choose(chosen.choice)
      }}
    />
  )
}

type RowsProps = {
  readonly editor: BoardEditor
  readonly entity: OverrideRowEntity
  readonly rows: readonly { readonly key: string; readonly name: string }[]
  readonly field: string
  readonly noun: string
}

function Rows({ editor, entity, rows, field, noun }: RowsProps) {
  return rows.map(({ key, name }) => (
    <div key={key} className="flex items-end gap-2">
      <Field editor={editor} target={{ entity, key, field }} label={`${noun}, ${name}`} />
      <Button onClick={() => editor.removeRow(entity, key)}>Remove {name}</Button>
    </div>
  ))
}

type FieldProps = { readonly editor: BoardEditor; readonly target: OverrideTarget; readonly label: string }

function Field({ editor, target, label }: FieldProps) {
  const [draft, setDraft] = useState<string | null>(null)
  const [error, setError] = useState<string | null>(null)
  const field = useRef<HTMLInputElement>(null)
  const isFocused = editor.focusRequest?.key === target.key
  useEffect(() => {
    if (isFocused) field.current?.focus()
  }, [isFocused])
  const resets = editor.draftResetsOf(target)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the editor counts up when the draft has to go.
  useEffect(() => setDraft(null), [resets])

  function commit() {
    if (draft === null) return
    const read = readTypedValue(target, draft, true)
    const refusal = 'error' in read ? read.error : editor.commit(target, read.value)
    setError(refusal)
    if (refusal === null) setDraft(null)
  }
  function drop() {
    if (draft !== null) editor.cancel(target)
    setDraft(null)
    setError(null)
  }
  return (
    <div className="grid gap-1">
      <TextField
        ref={field}
        label={label}
        error={error}
        value={draft ?? String(editor.shown(target) ?? '')}
        onChange={(event) => {
          if (draft === null) editor.begin(target)
          setDraft(event.target.value)
        }}
        onBlur={commit}
        onKeyDown={(event) => {
          if (event.key === 'Enter') commit()
          if (event.key === 'Escape') drop()
        }}
      />
      <Prompt editor={editor} target={target} />
    </div>
  )
}

function Prompt({ editor, target }: Pick<FieldProps, 'editor' | 'target'>): ReactNode {
  const conflict = editor.conflictAt(target)
  if (!conflict) return null
  return (
    <fieldset data-conflict-for={targetIdOf(target)} className="flex items-center gap-2">
      <legend>{conflict.sentence}</legend>
      <Button onClick={() => editor.resolveConflict(target, 'theirs')}>Keep theirs</Button>
      <Button onClick={() => editor.resolveConflict(target, 'mine')}>Use mine</Button>
    </fieldset>
  )
}

type ChoiceProps = {
  readonly label: string
  readonly value: string
  readonly options: readonly { readonly value: string; readonly label: string }[]
  readonly onChoose: (value: string) => void
  readonly disabled?: boolean
}

function Choice({ label, value, options, onChoose, disabled = false }: ChoiceProps) {
  const id = useId()
  return (
    <div className="grid gap-1">
      <label htmlFor={id}>{label}</label>
      <select id={id} value={value} disabled={disabled} onChange={(event) => onChoose(event.target.value)}>
        {options.map((option) => (
          <option key={option.value} value={option.value}>
            {option.label}
          </option>
        ))}
      </select>
    </div>
  )
}
