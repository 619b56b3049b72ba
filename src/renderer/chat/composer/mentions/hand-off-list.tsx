/*
 * Draws the menu of people and agents for a mention, and the chip of a picked agent. The options,
 * the active index and the row ids come from `useHandOff`, and a row hands its option back through
 * `menu.pick`. People and agents load apart, so one group can show a note while the other already
 * has rows. Since the focus stays in the text box, the rows act on mouse down and a hidden status
 * line tells screen readers what is selected.
 */
import { useEffect, useRef } from 'react'
import { SetFilterChip } from '../../../shared/controls/chips'
import { RetryButton } from '../../../shared/controls/retry-button'
import { cx } from '../../../shared/cx'
import { FormError } from '../../../shared/fields/form-error'
import { MENU_ROW_LOOK } from '../../../shared/overlays/overlay-look'
import { PickFace } from '../../members/picker-pieces'
import type { HandOffPick } from '../../store/open-chat'
import { HAND_OFF_COPY } from './hand-off-copy'
import type { HandOffMenu, MentionOption } from './use-hand-off'

const LABEL_CLASS = 'px-3.5 pt-2 pb-1 text-muted type-label'

/** The menu above the text box. The focus stays in the box, whose keys move through it. */
export function HandOffList({ menu, onRetry }: { readonly menu: HandOffMenu; readonly onRetry: () => void }) {
  const { options, activeIndex, peopleStatus, rosterStatus } = menu
  // Undefined when nothing matches, since `activeIndex` is then -1. The list box is left out in
  // that case and the status line gives the agents' note instead.
  const active = options[activeIndex]
  const has = (kind: MentionOption['kind']) => options.some((option) => option.kind === kind)
  // Also true while people load or after they failed, because their labelled note then stands
  // above the agents.
  const hasPeople = peopleStatus !== 'ready' || has('person')
  // With people loaded and none matching, the agents are alone in the menu and need no heading.
  const agentsLabel = hasPeople ? HAND_OFF_COPY.agents : null

  return (
    <div className="relative flex max-h-56 min-h-12 w-80 max-w-full flex-col overflow-y-auto rounded-menu border border-border bg-elevated py-1 shadow-card">
      <p role="status" className="sr-only">
        {active ? HAND_OFF_COPY.found(options.length, active.name) : agentsNote(menu)}
      </p>
      {peopleStatus !== 'ready' && (
        <GroupNote
          label={HAND_OFF_COPY.people}
          failed={peopleStatus === 'failed'}
          text={peopleStatus === 'failed' ? HAND_OFF_COPY.peopleFailed : HAND_OFF_COPY.peopleLoading}
          onRetry={menu.retryPeople}
        />
      )}
      {active && (
        <div
          id={menu.listId}
          role="listbox"
          aria-label={HAND_OFF_COPY.menu}
          tabIndex={-1}
          className="min-h-8 overflow-y-auto overscroll-contain"
        >
          {has('person') && <OptionGroup menu={menu} kind="person" name={HAND_OFF_COPY.people} isLabelled />}
          {has('agent') && <OptionGroup menu={menu} kind="agent" name={HAND_OFF_COPY.agents} isLabelled={hasPeople} />}
        </div>
      )}
      {(rosterStatus !== 'ready' || !has('agent')) && (
        <GroupNote label={agentsLabel} failed={rosterStatus === 'failed'} text={agentsNote(menu)} onRetry={onRetry} />
      )}
    </div>
  )
}

/** The agent that the next message goes to. */
export function HandOffChip({ pick, onRemove }: { readonly pick: HandOffPick; readonly onRemove: () => void }) {
  return (
    <ul aria-label={HAND_OFF_COPY.chips}>
      <li className="flex">
        <SetFilterChip removeLabel={HAND_OFF_COPY.remove(pick.name)} onRemove={onRemove}>
          <span aria-hidden>@</span>
          {pick.name}
        </SetFilterChip>
      </li>
    </ul>
  )
}

/**
 * Used twice: for the hidden status line when there is no active option, and for the visible note
 * when no agent is listed or the roster isn't ready.
 */
function agentsNote({ rosterStatus, none }: HandOffMenu): string {
  // What is left here is `loading` or `failed`, and both are keys of the copy.
  if (rosterStatus !== 'ready') return HAND_OFF_COPY[rosterStatus]
  // `none` means that there are no agents at all, whatever was typed. Otherwise the query has
  // filtered them out.
  return none ? HAND_OFF_COPY.none : HAND_OFF_COPY.noMatch
}

type OptionGroupProps = {
  readonly menu: HandOffMenu
  readonly kind: MentionOption['kind']
  readonly name: string
  readonly isLabelled: boolean
}

/**
 * Goes through the whole list and skips the other kind, rather than filtering first, so that
 * `index` stays the position among all options. With two people and one agent, the agent's row has
 * index 2, which is what `activeIndex` and `optionId` count by.
 */
function OptionGroup({ menu, kind, name, isLabelled }: OptionGroupProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a list box can't hold a fieldset.
    <div role="group" aria-label={name}>
      {isLabelled && (
        <div aria-hidden className={LABEL_CLASS}>
          {name}
        </div>
      )}
      {menu.options.map(
        (option, index) =>
          option.kind === kind && <MentionRow key={menu.optionId(index)} {...{ menu, option, index }} />,
      )}
    </div>
  )
}

function MentionRow({ menu, option, index }: { menu: HandOffMenu; option: MentionOption; index: number }) {
  const ref = useRef<HTMLDivElement>(null)
  const isActive = index === menu.activeIndex
  // The arrow keys move no focus, so the browser wouldn't scroll by itself. `nearest` leaves a row
  // that is already in full view where it is.
  useEffect(() => {
    if (isActive) ref.current?.scrollIntoView({ block: 'nearest' })
  }, [isActive])

  return (
    <div
      ref={ref}
      id={menu.optionId(index)}
      role="option"
      aria-selected={isActive}
      tabIndex={-1}
      onMouseDown={(event) => {
        event.preventDefault() // Keeps the focus in the text box.
        menu.pick(option)
      }}
      className={cx(MENU_ROW_LOOK, 'min-h-8 select-none items-center gap-2 scroll-mt-7 aria-selected:bg-selected')}
    >
      <PickFace who={option.kind === 'person' ? option.person : option.agent} size={22} />
      <span dir="auto" className="truncate">
        {option.name}
      </span>
    </div>
  )
}

type GroupNoteProps = {
  /**
   * Null leaves the heading out.
   */
  readonly label: string | null
  /**
   * Shows the text as an error with a retry button, and lets screen readers reach the note.
   */
  readonly failed: boolean
  readonly text: string
  /**
   * Runs on click. The mouse down before it is cancelled, so the text box keeps the focus.
   */
  readonly onRetry: () => void
}

/** A note that is no failure is hidden from screen readers: the menu's status line says it. */
function GroupNote({ label, failed, text, onRetry }: GroupNoteProps) {
  return (
    <div aria-hidden={!failed}>
      {label && <p className={LABEL_CLASS}>{label}</p>}
      <div className="flex items-center justify-between gap-2 px-3.5 py-1 text-muted">
        {failed ? <FormError>{text}</FormError> : text}
        {failed && <RetryButton size="small" onMouseDown={(event) => event.preventDefault()} onClick={onRetry} />}
      </div>
    </div>
  )
}
