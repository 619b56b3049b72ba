/*
 * Draws a searchable popover for picking people and agents, and hands a roster of people down to
 * the cells through a context. The picker keeps only the search text itself. Which rows are
 * selected comes in as two sets of ids, and a click reports an id with the state it should get, so
 * a row looks different only once the caller has passed changed sets. One search filters both
 * lists, and each list becomes a named group of toggle buttons that vanishes when nothing in it
 * matches.
 */
import { Check, Search } from 'lucide-react'
import { createContext, type ReactNode, useContext, useRef, useState } from 'react'
import { cx } from '../../renderer/shared/cx'
import { StripIcon } from '../../renderer/shared/icons/strip-icon'
import { matches, searchKey } from '../../renderer/shared/search-text'
import { getAgentAvatarSrc } from '../kit/faces/agent-avatars'
import { Popover } from '../kit/overlays/anchored-popover'
import type { ElementRef } from '../kit/overlays/place-anchored-panel'
import { useQuietScreen } from '../kit/web-part-root'
import { XeluAvatar } from './xelu-avatar'

const AGENT_BADGE_LABEL = 'Agent'
const PERSON_COPY = {
  search: 'Search people & agents',
  noMatches: 'No matches',
  people: 'People',
  agents: 'Agents',
  selected: 'Selected',
  notSelected: 'Not selected',
}
/**
 * Rows of people and of agents share this size, so their labels start at the same place.
 */
const AVATAR_SIZE = 'size-6 text-[0.5625rem]'

/** A person or an agent. */
export type PersonOption = { readonly id: string; readonly label: string; readonly avatarUrl?: string | null }

/**
 * A cell with no provider above it reads an empty roster instead of failing.
 */
const RosterContext = createContext<readonly PersonOption[]>([])

/** The people whom the person cells inside can name. */
export function PersonRosterProvider(props: { readonly users: readonly PersonOption[]; readonly children: ReactNode }) {
  return <RosterContext value={props.users}>{props.children}</RosterContext>
}
export const usePersonRoster = () => useContext(RosterContext)

/**
 * An agent's picture is resolved from its id together with its own URL, whereas a person's row
 * passes `avatarUrl` on as it is.
 */
export const railAgentImageUrl = ({ id, avatarUrl }: PersonOption) =>
  getAgentAvatarSrc({ customAvatarUrl: avatarUrl, id })

export type PersonPickerProps = {
  readonly anchorRef: ElementRef
  readonly open: boolean
  readonly onClose: () => void
  readonly users: readonly PersonOption[]
  readonly agents: readonly PersonOption[]
  /**
   * People and agents have separate sets, so an id that occurs in both lists doesn't mark both
   * rows.
   */
  readonly selectedUserIds: ReadonlySet<string>
  readonly selectedAgentIds: ReadonlySet<string>
  /**
   * `nextSelected` is the state wanted after the click, not the present one: for an id that is in
   * `selectedUserIds` it is false.
   */
  readonly onToggleUser: (id: string, nextSelected: boolean) => void
  /** Without it no agents show. */
  readonly onToggleAgent?: (id: string, nextSelected: boolean) => void
  /**
   * Suits a field that holds one value. Without it the popover stays open, so that several rows
   * can be toggled in a row.
   */
  readonly closeOnPick?: boolean
  readonly ariaLabel: string
  /**
   * With the prefix "owner" the test ids are "owner-picker", "owner-search", "owner-list",
   * "owner-option-7" for a person and "owner-option-agent-7" for an agent, so equal ids in the two
   * lists stay apart.
   */
  readonly testIdPrefix: string
}

/** Its search stays while it is closed. */
export function PersonPicker(props: PersonPickerProps) {
  const { onToggleUser, onToggleAgent, selectedUserIds, selectedAgentIds, testIdPrefix } = props
  // Held here and not in the popover's content, so it outlasts a change of `open` and is lost only
  // when the picker itself unmounts.
  const [search, setSearch] = useState('')
  // The popover's `onReady` uses it to put the focus in the search box, so typing filters at once.
  const searchRef = useRef<HTMLInputElement>(null)
  // Takes away only the placeholder. The input keeps its name through `aria-label`.
  const isQuiet = useQuietScreen()

  // Worked out once per render and compared with the labels of both lists.
  const wanted = searchKey(search)
  const matching = (all: readonly PersonOption[]) => all.filter(({ label }) => matches(wanted, label))
  const people = matching(props.users)
  // Without a handler the list counts as empty even when `agents` has entries, so it adds no group
  // and doesn't hold back the "No matches" text.
  const agents = onToggleAgent ? matching(props.agents) : []

  // Serves both kinds of row, each with its own handler and set. The new state is the opposite of
  // what the set says at this render, and the toggle is reported before the popover is asked to
  // close. The call is optional because `onToggleAgent` may be undefined.
  function pick(toggle: typeof onToggleAgent, id: string, selected: ReadonlySet<string>) {
    toggle?.(id, !selected.has(id))
    if (props.closeOnPick) props.onClose()
  }
  return (
    <Popover
      anchorRef={props.anchorRef}
      open={props.open}
      onClose={props.onClose}
      onReady={() => searchRef.current?.focus()}
      align="start"
      ariaLabel={props.ariaLabel}
      testId={`${testIdPrefix}-picker`}
      className="w-72 p-0!"
    >
      <label className="flex items-center gap-2 border-border border-b px-3 text-muted">
        <StripIcon icon={Search} size={16} className="shrink-0" />
        <input
          ref={searchRef}
          type="text"
          dir="auto"
          autoComplete="off"
          aria-label={PERSON_COPY.search}
          placeholder={isQuiet ? undefined : PERSON_COPY.search}
          value={search}
          onChange={({ target }) => setSearch(target.value)}
          data-testid={`${testIdPrefix}-search`}
          className="min-h-10 w-0 grow bg-transparent text-primary outline-hidden placeholder:text-muted any-pointer-coarse:min-h-11"
        />
      </label>
      <div data-testid={`${testIdPrefix}-list`} className="max-h-70 overflow-y-auto overscroll-contain p-1">
        {people.length + agents.length === 0 && (
          <p className="py-4 text-center text-muted type-caption">{PERSON_COPY.noMatches}</p>
        )}
        <PersonGroup name={PERSON_COPY.people} shown={people.length > 0}>
          {people.map((person) => (
            <PersonRow
              key={person.id}
              testId={`${testIdPrefix}-option-${person.id}`}
              selected={selectedUserIds.has(person.id)}
              onClick={() => pick(onToggleUser, person.id, selectedUserIds)}
              avatar={
                <XeluAvatar
                  name={person.label}
                  userId={person.id}
                  imageUrl={person.avatarUrl}
                  sizeClassName={AVATAR_SIZE}
                />
              }
              label={person.label}
            />
          ))}
        </PersonGroup>
        <PersonGroup name={PERSON_COPY.agents} shown={agents.length > 0}>
          {agents.map((agent) => (
            <PersonRow
              key={agent.id}
              testId={`${testIdPrefix}-option-agent-${agent.id}`}
              selected={selectedAgentIds.has(agent.id)}
              onClick={() => pick(onToggleAgent, agent.id, selectedAgentIds)}
              avatar={
                <XeluAvatar name={agent.label} imageUrl={railAgentImageUrl(agent)} agent sizeClassName={AVATAR_SIZE} />
              }
              label={agent.label}
              tag={AGENT_BADGE_LABEL}
            />
          ))}
        </PersonGroup>
      </div>
    </Popover>
  )
}

type PersonGroupProps = { readonly name: string; readonly shown: boolean; readonly children: ReactNode }

/**
 * The visible heading is hidden from screen readers because `aria-label` already gives the group
 * that name, which would otherwise be read twice.
 */
function PersonGroup({ name, shown, children }: PersonGroupProps) {
  // Leaves out the heading too, so no title stands over an empty group.
  if (!shown) return null
  return (
    // biome-ignore lint/a11y/useSemanticElements: no group of fields.
    <div role="group" aria-label={name}>
      <div aria-hidden className="px-2 pt-2 pb-1 text-muted type-label">
        {name}
      </div>
      {children}
    </div>
  )
}

type PersonRowProps = {
  readonly testId?: string
  readonly selected: boolean
  readonly onClick: () => void
  readonly avatar: ReactNode
  readonly label: string
  readonly tag?: string
}

/**
 * Selection shows in the weight of the label and in the check mark, and is told to screen readers
 * by `aria-pressed` and a hidden text. The check mark turns invisible instead of being removed, so
 * it keeps its width and a long label is cut at the same place in either state.
 */
function PersonRow({ testId, selected, onClick, avatar, label, tag }: PersonRowProps) {
  return (
    <button
      type="button"
      aria-pressed={selected}
      data-testid={testId}
      onClick={onClick}
      className="flex min-h-11 w-full items-center gap-2 rounded-control px-2 text-left -outline-offset-2 hover:bg-hover"
    >
      {avatar}
      <span dir="auto" data-tip-cut className={cx('truncate', selected ? 'font-semibold' : 'font-medium')}>
        {label}
      </span>
      {tag && <span className="shrink-0 rounded-full bg-subtle px-1.5 text-secondary type-label">{tag}</span>}
      <span aria-hidden className={cx('ml-auto flex text-accent', !selected && 'invisible')}>
        <StripIcon icon={Check} size={14} />
      </span>
      <span className="sr-only">{selected ? PERSON_COPY.selected : PERSON_COPY.notSelected}</span>
    </button>
  )
}
