/*
 * Lets a new chat be put into one project, chosen from a searchable list grouped by space. The
 * picked project is kept in the `NewChat` object; this code keeps whether the list is open, its
 * search text and its active row. The button and the chip take each other's place, so much of the
 * work is to keep the focus from being lost in the swap. In the list, the focus stays in the
 * search field and the active row is only marked, as in a combo box.
 */
import { type KeyboardEvent, type RefObject, useId, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { ChatClient } from '../../../bridge/chat/chat-thread'
import { Button } from '../../shared/controls/button'
import { SetFilterChip } from '../../shared/controls/chips'
import { cx } from '../../shared/cx'
import { clientDotClass } from '../../shared/faces/client-dot-class'
import { SearchField } from '../../shared/fields/search-field'
import { nextRovingIndex } from '../../shared/focus/next-roving-index'
import { scrollToOption } from '../../shared/layout/scroll-to-option'
import { Popover } from '../../shared/overlays/popover'
import { useAnchoredPanel } from '../../shared/overlays/use-anchored-panel'
import { matches, searchKey } from '../../shared/search-text'
import { CHAT_COPY } from '../chat-copy'
import { ChatIcon } from '../faces/chat-icon'
import { ListState, PickerNote } from '../members/picker-pieces'
import type { NewChat } from './use-new-chat'

/** The new chat's project: a button that picks one, or the picked one's chip. */
export function NewChatProject({ chat: { projects, project, setProject, starting } }: { readonly chat: NewChat }) {
  const [open, setOpen] = useState(false)
  // Gives a way to the current button, whichever of the two forms is drawn.
  const rootRef = useRef<HTMLFieldSetElement>(null)
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  const fieldRef = useRef<HTMLInputElement>(null)
  const { panelId, trigger } = useAnchoredPanel({
    ...{ open, buttonRef, panelRef },
    onOpenChange: setOpen,
    initialFocus: fieldRef,
    // Picking a project replaces the button that opened the list, so `buttonRef` is empty by then.
    // The first button left in the fieldset takes the focus.
    fallbackFocus: () => rootRef.current?.querySelector('button'),
  })
  // Has to come after the hooks, which React needs to run in the same order at each render.
  if (projects.state.status === 'unsupported') return null

  function pick(client: ChatClient) {
    setProject(client)
    setOpen(false)
  }

  function remove() {
    // Draws the change at once, so the "add to project" button is back and `buttonRef` is filled
    // before the next line. Without it, the ref would still be null and the focus would be lost
    // with the chip.
    flushSync(() => setProject(null))
    buttonRef.current?.focus()
  }

  return (
    <fieldset ref={rootRef} role="none" disabled={starting} className="me-auto flex min-w-0">
      {project ? (
        <SetFilterChip
          icon={<ProjectDot client={project} />}
          removeLabel={CHAT_COPY.remove(project.name)}
          onRemove={remove}
        >
          {project.name}
        </SetFilterChip>
      ) : (
        <Button ref={buttonRef} variant="quiet" size="bar" className="-ms-3" {...trigger}>
          <ChatIcon name="folder" />
          {CHAT_COPY.addToProject}
        </Button>
      )}
      {open && (
        <Popover id={panelId} {...{ panelRef, buttonRef }} label={CHAT_COPY.addToProject} className="w-72">
          <ProjectPanel projects={projects} fieldRef={fieldRef} onPick={pick} />
        </Popover>
      )}
    </fieldset>
  )
}

type PanelProps = {
  readonly projects: NewChat['projects']
  readonly fieldRef: RefObject<HTMLInputElement | null>
  readonly onPick: (client: ChatClient) => void
}

function ProjectPanel({ projects: { state, retry }, fieldRef, onPick }: PanelProps) {
  // The panel is mounted only while open, so each opening starts with an empty search and the
  // first row active.
  const [search, setSearch] = useState('')
  // Counts through the rows of all groups together. With groups of 2 and 3 projects, index 2 is
  // the first project of the second group.
  const [activeIndex, setActiveIndex] = useState(0)
  // Prefix for the option ids. The field's `aria-activedescendant` is built the same way and must
  // match them for a screen reader to follow the active row.
  const listId = useId()
  const activeRef = useRef<HTMLDivElement>(null)

  const key = searchKey(search)
  const spaces = state.status === 'ready' ? state.spaces : []
  // Searches project names, not the names of spaces, and drops a space with no match so that no
  // bare heading is left.
  const groups = spaces
    .map((space) => ({ ...space, clients: space.clients.filter(({ name }) => matches(key, name)) }))
    .filter(({ clients }) => clients.length > 0)
  // In the order drawn, and with the same objects as in the groups. The `indexOf` and `===` checks
  // in the list rely on that.
  const rows = groups.flatMap(({ clients }) => clients)
  // Undefined where no row matches; Enter then does nothing.
  const active = rows[activeIndex]

  // Depends on the project, not the index: a new search can put another project at index 0, and
  // that one has to be scrolled to as well. As a layout effect it runs once the ref is set and
  // before the screen is painted.
  useLayoutEffect(() => {
    if (active) scrollToOption(activeRef.current)
  }, [active])

  function onKeyDown(event: KeyboardEvent) {
    // Other keys go on to the field, so typing and moving the caret sideways work as usual.
    if (event.nativeEvent.isComposing || !['Enter', 'ArrowDown', 'ArrowUp'].includes(event.key)) return
    // Keeps the arrows from moving the caret, and Enter from submitting a form around the field.
    event.preventDefault()
    if (event.key !== 'Enter') setActiveIndex(nextRovingIndex(event.key, activeIndex, rows.length) ?? 0)
    else if (active) onPick(active)
  }

  // Pressing the mouse on an option would take the focus from the field, so its default is
  // prevented; the click still picks. Moving the pointer sets the same `activeIndex` as the arrow
  // keys, so there is a single active row.
  return (
    <div className="p-1">
      <SearchField
        ref={fieldRef}
        role="combobox"
        label={CHAT_COPY.searchProjects}
        placeholder={CHAT_COPY.searchProjects}
        aria-autocomplete="list"
        aria-expanded={rows.length > 0}
        aria-controls={listId}
        aria-activedescendant={active && `${listId}-${active.id}`}
        value={search}
        onChange={(text) => {
          setSearch(text)
          // The old index would point at some unrelated row of the new result, or past its end.
          setActiveIndex(0)
        }}
        onKeyDown={onKeyDown}
        className="m-1"
      />
      <ListState
        status={state.status}
        loading={CHAT_COPY.projectsLoading}
        failed={CHAT_COPY.projectsFailed}
        onRetry={retry}
      />
      {state.status === 'ready' && rows.length === 0 && (
        <PickerNote>{spaces.length === 0 ? CHAT_COPY.noProjects : CHAT_COPY.noProjectMatch}</PickerNote>
      )}
      <div
        id={listId}
        role="listbox"
        aria-label={CHAT_COPY.addToProject}
        hidden={rows.length === 0}
        className="max-h-64 overflow-y-auto"
      >
        {groups.map(({ id, name, clients }) => (
          // biome-ignore lint/a11y/useSemanticElements: a fieldset can't stand in a list box.
          <div key={id} role="group" aria-label={name}>
            <div aria-hidden data-tip-cut className="truncate px-2 pt-2 pb-1 text-muted type-label">
              {name}
            </div>
            {clients.map((client) => (
              // biome-ignore lint/a11y/useKeyWithClickEvents lint/a11y/useFocusableInteractive: the field keeps the focus and takes the keys.
              <div
                key={client.id}
                ref={client === active ? activeRef : null}
                id={`${listId}-${client.id}`}
                role="option"
                aria-selected={client === active}
                onMouseDown={(event) => event.preventDefault()}
                onPointerMove={() => setActiveIndex(rows.indexOf(client))}
                onClick={() => onPick(client)}
                className="flex items-center gap-2 rounded-control px-2 py-1.5 aria-selected:bg-selected"
              >
                <ProjectDot client={client} />
                <span dir="auto" data-tip-cut className="truncate">
                  {client.name}
                </span>
              </div>
            ))}
          </div>
        ))}
      </div>
    </div>
  )
}

function ProjectDot({ client: { id, colour } }: { readonly client: ChatClient }) {
  // A project without a colour of its own gets a class derived from its id, and the inline style
  // stays unset so that the class can show.
  const className = cx('size-2 shrink-0 rounded-full', !colour && clientDotClass(id))
  return <span className={className} style={{ backgroundColor: colour ?? undefined }} />
}
