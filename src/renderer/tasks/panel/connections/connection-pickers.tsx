/*
 * Three cards for choosing what to connect to a task: a list, a person or another task. None of
 * them writes anything; they hand the chosen id to onPick, and the caller closes the card and
 * sends the change. ListPicker loads its own choices, PersonPicker gets them from the caller, and
 * TaskLinkPicker searches a space as the user types. The first two share PickerList, while the
 * last builds its own input and results, because it also asks for the kind of link.
 */
import { useId, useLayoutEffect, useRef, useState } from 'react'
import type { TaskPerson } from '../../../../bridge/tasks/task'
import { LINK_KINDS, type LinkKind } from '../../../../bridge/tasks/task-connections'
import { TASK_SEARCH_MAX } from '../../../../bridge/tasks/task-search'
import { PersonFace } from '../../common/person-face'
import { TaskIcon } from '../../common/task-icon'
import { type Anchored, PickerCard, PickerNote } from '../../pickers/picker-card'
import { CutText, OPTION_CLASS, PickerList, SEARCH_INPUT_CLASS, SEARCH_ROW_CLASS } from '../../pickers/picker-list'
import { useTaskSearch } from '../../search/use-task-search'
import { RadioPills } from '../section-parts'
import { useTaskPart } from '../use-task-part'
import { CONNECTIONS_COPY, LINK_KIND_LABELS } from './connections-copy'

type ListPickerProps = Anchored & {
  readonly taskId: string
  /** The lists that the task is already in. */
  readonly taken: readonly string[]
  readonly onPick: (listId: string) => void
}

export function ListPicker({ taskId, taken, onPick, ...card }: ListPickerProps) {
  const { state } = useTaskPart(taskId, vemra.tasks.listPicker)
  // Empty until the lists have been read. Each folder becomes a group: folder 'Q3' in space 'Work'
  // is headed 'Work › Q3', or just 'Work' if `row` or the name is missing. Lists that the task is
  // in are left out, so a group can end up without options.
  const groups = (state.status === 'ready' ? state.data : []).flatMap((space) =>
    space.folders.map(({ row, name, lists }) => ({
      label: row && name ? `${space.name} › ${name}` : space.name,
      options: lists.filter(({ id }) => !taken.includes(id)).map(({ id, name }) => ({ key: id, text: name })),
    })),
  )
  return (
    <PickerCard {...card} label={CONNECTIONS_COPY.addToList} width="w-80">
      {/* From the start, so that its search box takes what is typed while the lists load. */}
      <PickerList
        label={CONNECTIONS_COPY.addToList}
        groups={groups}
        searchLabel={CONNECTIONS_COPY.searchLists}
        noMatch={state.status === 'ready' ? CONNECTIONS_COPY.noListMatch : undefined}
        onPick={onPick}
      />
      {state.status === 'loading' && <PickerNote role="status">{CONNECTIONS_COPY.loading}</PickerNote>}
      {(state.status === 'failed' || state.status === 'not-available') && (
        <PickerNote role="alert">{CONNECTIONS_COPY.loadFailed}</PickerNote>
      )}
    </PickerCard>
  )
}

type PersonPickerProps = Anchored & {
  readonly label: string
  /**
   * Shown as given, so the caller has to leave out those who can't be picked.
   */
  readonly people: readonly TaskPerson[]
  readonly onPick: (userId: string) => void
}

export function PersonPicker({ label, people, onPick, ...card }: PersonPickerProps) {
  // The key is the person's id and not the name, so two people with the same name stay separate
  // choices.
  const options = people.map((person) => ({
    key: person.id,
    text: person.name,
    content: (
      <>
        <PersonFace person={person} people={people} />
        <CutText>{person.name}</CutText>
      </>
    ),
  }))
  return (
    <PickerCard {...card} label={label}>
      <PickerList
        label={label}
        groups={[{ label: null, options }]}
        searchLabel={CONNECTIONS_COPY.searchPeople}
        noMatch={CONNECTIONS_COPY.noPersonMatch}
        onPick={onPick}
      />
    </PickerCard>
  )
}

type TaskLinkPickerProps = Anchored & {
  readonly taskId: string
  readonly spaceId: string
  /** The tasks that are already linked. */
  readonly linked: readonly string[]
  /**
   * Gets the kind that is chosen at the moment of the click.
   */
  readonly onPick: (otherId: string, kind: LinkKind) => void
}

/**
 * The kind and the text are independent: changing the kind neither starts a new search nor clears
 * the results.
 */
export function TaskLinkPicker({ taskId, spaceId, linked, onPick, ...card }: TaskLinkPickerProps) {
  const listId = useId()
  const inputRef = useRef<HTMLInputElement>(null)
  const [kind, setKind] = useState<LinkKind>('related')
  const [text, setText] = useState('')
  // Trimmed, so a space typed at either end doesn't change what is searched: 'plan ' and 'plan'
  // are the same search.
  const search = useTaskSearch(spaceId, text.trim(), 'tasks.link_search_failed')
  const found = search.status === 'ready' ? search.tasks : []
  // A task can't be linked to itself or offered twice. This is taken out after the search, so if
  // it finds only this task and one that is already linked, the results are empty and the "no
  // match" note shows.
  const results = found.filter(({ id }) => id !== taskId && !linked.includes(id))
  // A layout effect runs before the browser paints, so the card doesn't appear first without focus
  // in its input. preventScroll keeps the page from jumping to it.
  useLayoutEffect(() => inputRef.current?.focus({ preventScroll: true }), [])

  return (
    <PickerCard {...card} label={CONNECTIONS_COPY.linkTask} width="w-96" keepOpen>
      <div className="px-1.5 pt-1.5">
        <RadioPills
          label={CONNECTIONS_COPY.linkKind}
          values={LINK_KINDS}
          labels={LINK_KIND_LABELS}
          chosen={kind}
          onChoose={setKind}
        />
      </div>
      <label className={SEARCH_ROW_CLASS}>
        <TaskIcon name="search" className="size-4 text-secondary" />
        <input
          ref={inputRef}
          aria-label={CONNECTIONS_COPY.searchTasks}
          aria-controls={listId}
          placeholder={CONNECTIONS_COPY.searchPlaceholder}
          maxLength={TASK_SEARCH_MAX}
          autoComplete="off"
          spellCheck={false}
          value={text}
          onChange={({ target }) => setText(target.value)}
          className={SEARCH_INPUT_CLASS}
        />
      </label>
      <ul id={listId} aria-label={CONNECTIONS_COPY.searchTasks} className="py-1 empty:hidden">
        {results.map(({ id, key, title }) => (
          <li key={id} className="grid grid-cols-1">
            <button
              type="button"
              onClick={() => onPick(id, kind)}
              className={`${OPTION_CLASS} -outline-offset-2 hover:bg-hover hover:[--muted:var(--secondary)]`}
            >
              <span className="min-w-12 shrink-0 text-left text-muted tabular-nums type-caption">{key}</span>{' '}
              <CutText>{title}</CutText>
            </button>
          </li>
        ))}
      </ul>
      {search.status === 'searching' && <PickerNote role="status">{CONNECTIONS_COPY.loading}</PickerNote>}
      {search.status === 'ready' && results.length === 0 && (
        <PickerNote role="status">{CONNECTIONS_COPY.noTaskMatch}</PickerNote>
      )}
      {search.status === 'failed' && <PickerNote role="alert">{CONNECTIONS_COPY.loadFailed}</PickerNote>}
    </PickerCard>
  )
}
