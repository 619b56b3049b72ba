// Chooses the place of a rule. A move is confirmed with "Move here". A new copy is placed with every choice, so that it
// can be followed while the person goes down the tree.
import { ChevronRight } from 'lucide-react'
import { type KeyboardEvent, type RefObject, useRef, useState } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { SearchField } from '../../../renderer/shared/fields/search-field'
import { nextRovingIndex } from '../../../renderer/shared/focus/next-roving-index'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { matches as isMatch, searchKey } from '../../../renderer/shared/search-text'
import { toggledSet } from '../../../renderer/shared/toggled'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { createTurns } from '../../../renderer/shared/unsent/create-turns'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { Popover } from '../../kit/overlays/anchored-popover'
import { LeadingCheck } from '../../kit/overlays/menu'
import { useToast } from '../../kit/overlays/toasts'
import { type AutomationDestination, isOutcomeOpen, messageOf, updateAutomation } from '../recipe/automation-requests'
import type { AutomationLocation, AutomationRule } from '../recipe/recipe'
import { buildTree, destinationOf, locationKey, nodeKey } from './destinations'
import { PlaceGlyph } from './place-glyph'

/**
 * Left and right are not among them, so they still move the cursor in the search field.
 */
const MOVE_KEYS: readonly string[] = ['ArrowDown', 'ArrowUp', 'Home', 'End']

export type EditorMode = 'move' | 'duplicate'
/**
 * Reads the rules again, and resolves when that has ended. `moved` is the rule as the server has it now. `failed` stands
 * before the reason if the rules can't be read: by default it says that the change was made.
 */
export type OnRulesChanged = (change?: {
  readonly moved?: AutomationRule | null
  readonly failed?: string
}) => Promise<void>

type MoveTreePopoverProps = {
  readonly anchorRef: RefObject<HTMLButtonElement | null>
  readonly ruleId: string
  readonly ruleName: string
  /**
   * The place at the start. It decides what is checked and open at first, and "Move here" compares
   * with it.
   */
  readonly initialLocation: AutomationLocation
  readonly destinations: readonly AutomationDestination[]
  readonly mode: EditorMode
  readonly onClose: () => void
  readonly onChanged: OnRulesChanged
}

/** Ids, empty where nothing is chosen. */
type Chosen = { readonly spaceId: string; readonly folderId: string; readonly listId: string }

/**
 * Draws the tree and handles search and keys, while `usePlaceChoice` holds the choice and does the
 * writing. Both modes share the tree, but the buttons below it exist for a move alone, since a
 * copy is written with each choice.
 */
export function MoveTreePopover(props: MoveTreePopoverProps) {
  const { anchorRef, ruleName, destinations, mode, onClose } = props
  const searchRef = useRef<HTMLInputElement>(null)
  const treeRef = useRef<HTMLDivElement>(null)
  const [search, setSearch] = useState('')
  const { chosen, choose, canMove, moveHere, isMoving } = usePlaceChoice(props)
  // Opens the way down to the present place once, at the start. Later choices don't open or close
  // anything.
  const [expanded, setExpanded] = useState<ReadonlySet<string>>(
    () => new Set([nodeKey('spaceId', chosen.spaceId), nodeKey('folderId', chosen.folderId)]),
  )

  const tree = buildTree(destinations)
  const term = searchKey(search)
  const matches = ({ label }: AutomationDestination) => isMatch(term, label)
  // A search opens every branch without touching `expanded`, so clearing the field brings back the
  // branches as they were.
  const isOpen = ({ kind, id }: AutomationDestination) => term !== '' || expanded.has(nodeKey(kind, id))
  const currentKey = locationKey(chosen)
  // The one key that the Tab key can stop at. Before anything is chosen it is the first space, or
  // the tree could not be reached with Tab.
  const activeKey = currentKey || (tree[0] ? nodeKey('spaceId', tree[0].space.id) : '')

  function onKeyDown(event: KeyboardEvent) {
    // While text is being composed with an input method, the arrow keys belong to that method's
    // suggestions.
    if (event.nativeEvent.isComposing) return
    if (!MOVE_KEYS.includes(event.key)) return
    // Read from the page, so the order is the one on the screen and closed or filtered places are
    // left out.
    const radios = [...(treeRef.current?.querySelectorAll<HTMLElement>('[role="radio"]') ?? [])]
    // It is -1 while the focus is elsewhere, such as in the search field.
    const focused = radios.findIndex((radio) => radio.matches(':focus'))
    const next = radios[nextRovingIndex(event.key, focused, radios.length) ?? -1]
    if (!next) return
    // Comes after the check for a target, so a key that leads nowhere keeps its usual effect.
    // Otherwise the list would scroll as well.
    event.preventDefault()
    // Moves the focus without choosing. For a copy each choice is a write, so passing over the
    // rows must not choose them.
    next.focus()
  }

  // Gives false for a place that does not match the search. The places below it are drawn
  // separately, so a matching list shows even when its folder does not. Spaces have depth 0,
  // folders and loose lists 1, and lists in folders 2.
  const renderRow = (place: AutomationDestination, depth: number, isExpandable: boolean) => {
    const key = nodeKey(place.kind, place.id)
    return (
      matches(place) && (
        <PlaceRow
          key={key}
          {...{ place, depth, isExpandable }}
          isOpen={isOpen(place)}
          isChecked={key === currentKey}
          isTabStop={key === activeKey}
          onToggle={() => setExpanded(toggledSet(expanded, key))}
          onChoose={() => choose(place)}
        />
      )
    )
  }

  return (
    <Popover
      anchorRef={anchorRef}
      open
      onClose={onClose}
      onReady={() => searchRef.current?.focus()}
      ariaLabel={`Move ${ruleName}`}
      align="start"
      placementNonce={search}
      className="w-80"
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it moves the focus among its radios. */}
      <div onKeyDown={onKeyDown} className="grid grid-cols-1 gap-2">
        <SearchField
          ref={searchRef}
          label="Search a Space, Folder or List"
          placeholder="Search a Space, Folder or List…"
          name="move-picker-search"
          autoComplete="off"
          height="form"
          value={search}
          onChange={setSearch}
        />
        <div ref={treeRef} role="radiogroup" aria-label="Move destination" className="max-h-72 overflow-y-auto">
          {tree.map(({ space, folders, looseLists }) => (
            <div key={space.id}>
              {renderRow(space, 0, folders.length + looseLists.length > 0)}
              {isOpen(space) &&
                folders.map(({ folder, lists }) => (
                  <div key={folder.id}>
                    {renderRow(folder, 1, lists.length > 0)}
                    {isOpen(folder) && lists.map((list) => renderRow(list, 2, false))}
                  </div>
                ))}
              {isOpen(space) && looseLists.map((list) => renderRow(list, 1, false))}
            </div>
          ))}
        </div>
        {mode === 'move' && (
          <div className="flex justify-end gap-2 border-border border-t pt-2">
            <FoundationButton size="sm" onClick={onClose}>
              Cancel
            </FoundationButton>
            <FoundationButton
              size="sm"
              tone="primary"
              busy={isMoving}
              disabledReason={canMove || isMoving ? null : 'Choose a destination Space first'}
              onClick={() => void moveHere()}
            >
              Move here
            </FoundationButton>
          </div>
        )}
      </div>
    </Popover>
  )
}

/**
 * Holds the choice for both modes. A move changes `chosen` freely and writes once, in `moveHere`.
 * A copy goes through `attach` with each choice. Both end in `write`, which reports how it went
 * and leaves closing or going back to its caller.
 */
function usePlaceChoice(props: MoveTreePopoverProps) {
  const { ruleId, initialLocation, destinations, mode, onClose, onChanged } = props
  // If the present place is not among the destinations, nothing is chosen at first.
  const [chosen, setChosen] = useState(() => chosenOf(destinationOf(initialLocation, destinations)))
  const [isMoving, setMoving] = useState(false)
  // Stands beside the state because a second press can come before the render that would disable
  // the button.
  const moving = useRef(false)
  // The number of the latest choice. A write that ends later compares its own number with it to
  // see whether it still counts.
  const newest = useRef(0)
  // `createTurns` is passed as the initializer, so it runs once and the later writes go through
  // the same turns.
  const [inTurn] = useState(createTurns)
  const isMounted = useIsMounted()
  const { showToast } = useToast()

  // A space marked `navigationOnly` can be chosen on the way down but not as the place itself.
  // With a folder or list chosen inside it, the move is allowed.
  const isOnlyWay =
    !chosen.folderId &&
    !chosen.listId &&
    destinations.some(({ kind, id, navigationOnly }) => kind === 'spaceId' && id === chosen.spaceId && navigationOnly)
  const canMove = chosen.spaceId !== '' && !isMoving && !isOnlyWay

  /** False when the rule may not be there. */
  async function write(place: AutomationLocation): Promise<'moved' | 'failed' | 'not-known' | 'over'> {
    // Taken before the turn is waited for, so the write goes to the workspace in which the choice
    // was made.
    const begun = beginWork()
    return inTurn(ruleId, async () => {
      // Asked when the turn has come, as the work may have ended in the meantime. Nothing is sent
      // then.
      if (begun.isOver()) return 'over'
      try {
        // The update ends first, and its answer goes along with the refresh. The result `moved` is
        // thus given after the rules have been read again, not straight after the write.
        await onChanged({ moved: await updateAutomation(ruleId, { place }, begun.workspaceId) })
        return 'moved'
      } catch (error) {
        showToast({ message: messageOf(error), tone: 'error' })
        // The update was certainly not made, so the list needs no refresh and the caller may go
        // back to the former choice.
        if (!isOutcomeOpen(error)) return 'failed'
        // Nobody can say yet whether the rule was moved, so the rules are read again.
        await onChanged({ failed: '' })
        return 'not-known'
      }
    })
  }

  async function moveHere() {
    if (!canMove || moving.current) return
    // The rule is there already, so this closes without a request.
    if (locationKey(chosen) === locationKey(initialLocation)) return onClose()
    moving.current = true
    setMoving(true)
    const outcome = await write(chosen)
    moving.current = false
    // The popover may have been closed during the write. Closing again from here could end a
    // picker that has been opened since.
    if (!isMounted.current) return
    setMoving(false)
    // After any other outcome the popover stays, so the person can try again or choose another
    // place.
    if (outcome === 'moved') onClose()
  }

  /** The copy's place follows each choice. */
  async function attach(place: AutomationDestination, next: Chosen, before: Chosen) {
    // Counted before the check below, so that choosing a space that is just a way down also makes
    // earlier writes out of date. They must not close the popover or change the choice any more.
    const number = ++newest.current
    if (place.navigationOnly) return
    const outcome = await write(next)
    // If a space and then a list are chosen quickly, they get 1 and 2. When the first write ends,
    // 1 is no longer the newest, so it is left to the second to close the popover.
    if (number !== newest.current || !isMounted.current) return
    // Goes back when the copy certainly stayed where it was. With an outcome that is not known the
    // new choice stays, as it may be right.
    if (outcome === 'failed') setChosen(before)
    // A list is the end of the tree. After a space or folder the person may want to go further
    // down.
    if (outcome === 'moved' && place.kind === 'listId') onClose()
  }

  function choose(place: AutomationDestination) {
    const next = chosenOf(place)
    setChosen(next)
    // `chosen` is still the value of this render, which is the choice before this one, and so what
    // `attach` goes back to.
    if (mode === 'duplicate') void attach(place, next, chosen)
  }
  return { chosen, choose, canMove, moveHere, isMoving }
}

/**
 * Fills in the parents from the place and its own id last, so that the own id wins. List 5 with
 * folder 2 and space 1 gives all three, while space 1 alone leaves folder and list empty.
 */
function chosenOf(place: AutomationDestination | undefined): Chosen {
  const { spaceId, folderId, listId } = place ?? {}
  const own = place ? { [place.kind]: place.id } : {}
  return { spaceId: spaceId ?? '', folderId: folderId ?? '', listId: listId ?? '', ...own }
}

type PlaceRowProps = {
  readonly place: AutomationDestination
  readonly depth: number
  readonly isExpandable: boolean
  readonly isOpen: boolean
  readonly isChecked: boolean
  /**
   * True for at most one row, so that Tab enters the group once and the arrow keys do the rest.
   */
  readonly isTabStop: boolean
  readonly onToggle: () => void
  readonly onChoose: () => void
}

/**
 * Opening and choosing are two buttons, so a branch can be looked into without placing a copy
 * there. A row without children has an empty space of the button's size, which keeps the names in
 * line. Each level adds 16 pixels, so a list in a folder is set in by 32.
 */
function PlaceRow(props: PlaceRowProps) {
  const { place, depth, isExpandable, isOpen, isChecked, isTabStop, onToggle, onChoose } = props
  const { kind, label } = place
  return (
    <div className="flex items-center gap-0.5" style={{ paddingLeft: 16 * depth }}>
      {isExpandable ? (
        <button
          type="button"
          aria-label={`${isOpen ? 'Collapse' : 'Expand'} ${label}`}
          onClick={onToggle}
          className="grid size-6 shrink-0 place-items-center rounded-tick text-secondary -outline-offset-2 hover:bg-hover any-pointer-coarse:size-11"
        >
          <StripIcon
            icon={ChevronRight}
            size={14}
            className={cx('transition-transform duration-80', isOpen && 'rotate-90')}
          />
        </button>
      ) : (
        <span className="size-6 shrink-0 any-pointer-coarse:size-11" />
      )}
      {/* biome-ignore lint/a11y/useSemanticElements: a native radio would choose with the arrow keys. */}
      <button
        type="button"
        role="radio"
        aria-checked={isChecked}
        tabIndex={isTabStop ? 0 : -1}
        onClick={onChoose}
        className="flex min-h-8 min-w-0 flex-1 items-center gap-2 rounded-control px-1.5 text-start -outline-offset-2 transition-colors duration-80 hover:bg-hover any-pointer-coarse:min-h-11"
      >
        <PlaceGlyph kind={kind} name={label} />
        <span dir="auto" data-tip-cut className="grow truncate text-left">
          {label}
        </span>
        <LeadingCheck visible={isChecked} className="text-success" />
      </button>
    </div>
  )
}
