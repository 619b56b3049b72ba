/*
 * Shows who looks after a client in one role as a picker, and a second picker for the
 * co-strategist where the caller passes `co`. `isAdding` leads to a second person: the small
 * button sets it, `AddingCo` opens with the focus in it, and a commit, a blur or Escape ends it.
 * The choice goes to the editor under `coStrategist` and is shown from the `co` prop, by a picker
 * that stays. An effect then moves the focus, because the control that held it is gone.
 */
import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { keyboardStillIn } from '../../../../../renderer/shared/focus/restore-focus'
import { CO_STRATEGIST_BUTTON, DisabledCoButton } from '../../controls/read-only-controls'
import type { BoardEditor } from '../../editing/board-editor'
import type { RosterRole } from '../../model/agency-input'
import { NO_CO_STRATEGIST, NOBODY } from '../../view/cell-marks'
import { DASH_TEXT, NOT_AVAILABLE } from '../../view/figure-texts'
import type { BoardValueContext } from '../cells/board-value-context'
import type { Option } from '../cells/cell-look'
import { EditableSelect } from '../cells/editable-select'
import { focusIn } from '../cells/find-cells'
import { PickedTargetValue } from '../cells/marked-value'
import { clientTarget } from './client-cells'

const CO_PLACEHOLDER = 'Choose a person'
/** How a client reads that has no strategist, or needs none. */
const NO_STRATEGIST: ReadonlySet<string> = new Set(['Unassigned', DASH_TEXT, NOT_AVAILABLE])

/**
 * `coStrategist` is left out: a caller can't ask for it as a cell of its own, since it is drawn
 * under the person it helps.
 */
type PersonField = 'accountManager' | 'croStrategist' | 'retentionStrategist'

type ClientStrategistCellProps = {
  readonly ctx: BoardValueContext
  readonly clientId: string
  readonly field: PersonField
  readonly name: string
  readonly label: string
  readonly rosterRole: RosterRole
  /** Only the CRO strategist can have a second one. `name` is `null` while there is none. */
  readonly co?: { readonly name: string | null }
}

/** Who looks after a client, and who helps them. */
export function ClientStrategistCell(props: ClientStrategistCellProps) {
  const { ctx, clientId, field, name, label, rosterRole, co } = props
  const { editor, tip } = ctx
  const [isAdding, setAdding] = useState(false)
  const cellRef = useRef<HTMLDivElement>(null)
  const coButtonRef = useRef<HTMLButtonElement>(null)
  useFocusAfterAdding(isAdding, cellRef, coButtonRef)

  // A missing `co` and a `co` without a name both end as `null` here, so the next line has to look
  // at `co` itself to tell them apart.
  const coName = co?.name ?? null
  // Offered only to a role that can have a second person, has none yet, and has a first one to
  // help. With `co` given and its name `null`, a named strategist gets the button and 'Unassigned'
  // doesn't. `isAdding` plays no part, so the button stays beside the open picker and can take the
  // focus back.
  const offersCo = co !== undefined && coName === null && !NO_STRATEGIST.has(name)
  const addLabel = `Add a co-strategist to ${label}`
  const coButton = editor ? (
    <button
      ref={coButtonRef}
      type="button"
      aria-label={addLabel}
      data-tip={addLabel}
      onClick={() => setAdding(true)}
      className="touch-target h-5 shrink-0 rounded-tick border border-edge border-dashed px-1 text-secondary type-caption hover:text-primary"
    >
      {CO_STRATEGIST_BUTTON}
    </button>
  ) : (
    <DisabledCoButton label={addLabel} tip={tip} />
  )
  // Other than for the account manager, the slot is drawn even when it has no button. `AddingCo`
  // also waits for `coName` to be `null`, so it never stands beside the picker of a second person
  // who is already there.
  return (
    <div ref={cellRef} className="grid min-w-0 gap-0.5">
      <PersonControl
        {...{ ctx, clientId, field, label, rosterRole }}
        text={name}
        nobody={NOBODY}
        after={field !== 'accountManager' && <CoSlot>{offersCo && coButton}</CoSlot>}
      />
      {coName !== null && (
        <PersonControl
          {...{ ctx, clientId, rosterRole }}
          field="coStrategist"
          text={coName}
          label={`Co-${label}`}
          nobody={NO_CO_STRATEGIST}
          after={<CoSlot />}
        />
      )}
      {isAdding && coName === null && editor && (
        <AddingCo {...{ editor, clientId, rosterRole }} primary={name} onDone={() => setAdding(false)} />
      )}
    </div>
  )
}

/** The picker leaves with the focus in it: it goes to the new person, or back to the button. */
function useFocusAfterAdding(
  isAdding: boolean,
  cell: RefObject<HTMLElement | null>,
  button: RefObject<HTMLElement | null>,
) {
  // Holds `isAdding` as the effect last saw it, so that only the step from true to false counts.
  // On mount both are false and the focus is left alone.
  const wasAdding = useRef(false)
  useEffect(() => {
    const hasEnded = wasAdding.current && !isAdding
    // Has to come before the early return; otherwise the opening of the picker would never be
    // noted, and its end not recognized.
    wasAdding.current = isAdding
    if (!hasEnded || !keyboardStillIn()) return
    // After a cancel there is no `coStrategist` cell to focus, so the button gets the focus.
    if (!focusIn(cell.current, 'coStrategist')) button.current?.focus()
  }, [isAdding, cell, button])
}

/** Keeps the people of a column in line, whether one of them has a button beside it or not. */
function CoSlot({ children }: { readonly children?: ReactNode }) {
  return <span className="flex h-7 w-9 shrink-0 items-center justify-center">{children}</span>
}

type PersonControlProps = {
  readonly ctx: BoardValueContext
  readonly clientId: string
  readonly field: PersonField | 'coStrategist'
  readonly text: string
  readonly label: string
  readonly rosterRole: RosterRole
  /** The option that takes the person away. */
  readonly nobody: string
  readonly after: ReactNode
}

function PersonControl({ ctx, clientId, field, text, label, rosterRole, nobody, after }: PersonControlProps) {
  const target = clientTarget(clientId, field)
  // On an editable board, a person who isn't available is plain text: no picker, and nothing from
  // `after`. Without an editor the same text goes on to the control below, with no options, as the
  // names come from the editor. There, `toValue` turns an empty pick into `null`, which is how
  // taking the person away reaches the target.
  if (ctx.editor && text === NOT_AVAILABLE) return <span className="px-1.5 text-muted leading-7">{text}</span>
  return (
    <PickedTargetValue
      ctx={ctx}
      target={target}
      source="client"
      text={text}
      label={label}
      options={ctx.editor ? personOptions(ctx.editor.people(rosterRole), ctx.editor.shown(target), nobody) : []}
      toValue={(picked) => picked || null}
      after={after}
    />
  )
}

/** The person who is there stays among the options, also when the roster has them under another role. */
function personOptions(people: readonly string[], shown: string | number | null, nobody: string): readonly Option[] {
  // With A and B on the roster and C shown, the names become C, A, B, so the select has an option
  // for its current value. When A is shown, or nobody, the roster is used as it is.
  const isElse = typeof shown === 'string' && shown !== '' && !people.includes(shown)
  const names = isElse ? [shown, ...people] : people
  return [{ value: '', label: nobody }, ...names.map((name) => ({ value: name, label: name }))]
}

type AddingCoProps = {
  readonly editor: BoardEditor
  readonly clientId: string
  readonly rosterRole: RosterRole
  /** They can't help themselves. */
  readonly primary: string
  readonly onDone: () => void
}

function AddingCo({ editor, clientId, rosterRole, primary, onDone }: AddingCoProps) {
  const selectRef = useRef<HTMLSelectElement>(null)
  // Runs once, on mount: the press that opened the picker left the focus on the button.
  useEffect(() => selectRef.current?.focus(), [])
  const target = clientTarget(clientId, 'coStrategist')
  const others = editor.people(rosterRole).filter((name) => name !== primary)
  return (
    <div className="flex items-start gap-0.5">
      <EditableSelect
        selectRef={selectRef}
        value=""
        label="Co-CRO strategist"
        placeholder={CO_PLACEHOLDER}
        options={others.map((name) => ({ value: name, label: name }))}
        onBegin={() => editor.begin(target)}
        onCancel={() => editor.cancel(target)}
        onCommit={(name) => {
          // The choice is handed over before `onDone` closes the picker. A blur that follows may
          // call `onDone` again, which just sets the same state once more.
          editor.commit(target, name)
          onDone()
        }}
        onBlur={onDone}
        onEscape={onDone}
      />
      <CoSlot />
    </div>
  )
}
