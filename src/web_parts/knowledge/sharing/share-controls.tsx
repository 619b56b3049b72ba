import { useEffect, useRef, useState } from 'react'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { Pill } from '../../../renderer/shared/controls/pill'
import { moveRadioSelection } from '../../../renderer/shared/controls/segmented-radio'
import { cx } from '../../../renderer/shared/cx'
import { passFocusOn } from '../../../renderer/shared/focus/pass-focus-on'
import { CallIcon } from '../../../renderer/shared/icons/call-icon'
import { matches, searchKey } from '../../../renderer/shared/search-text'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { FoundationSearchField } from '../../kit/controls/foundation-fields'
import * as copy from './share-copy'
import { ErrorStrip, PeopleWithAccess, RowSkeleton, SHARE_ROW_CLASS, ShareFace, ShareRowText } from './share-rows'
import {
  type ShareCandidate,
  type ShareMode,
  type SharePerson,
  sharePersonName,
  useItemSharingCandidates,
} from './use-item-sharing'

const MODES = [
  { value: 'everyone', label: copy.SHARE_MODE_EVERYONE_LABEL, hint: copy.shareModeEveryoneHint },
  { value: 'restricted', label: copy.SHARE_MODE_RESTRICTED_LABEL, hint: copy.shareModeRestrictedHint },
] as const

type ModeProps = {
  readonly mode: ShareMode
  readonly noun: copy.ShareNoun
  readonly readOnlyReason: string | null
  readonly busy: boolean
  readonly onChange: (mode: ShareMode) => void
}

export function ItemShareModeRadioGroup({ mode, noun, readOnlyReason, busy, onChange }: ModeProps) {
  const isLocked = busy || readOnlyReason !== null
  function choose(chosen: ShareMode) {
    if (!isLocked && chosen !== mode) onChange(chosen)
  }
  return (
    <div
      role="radiogroup"
      aria-label={copy.SHARE_MODE_GROUP_LABEL}
      aria-disabled={readOnlyReason !== null || undefined}
      onKeyDown={isLocked ? undefined : (event) => moveRadioSelection(event, MODES, mode, choose)}
      className="grid gap-2"
    >
      {MODES.map(({ value, label, hint }) => (
        // biome-ignore lint/a11y/useSemanticElements: the group handles its own keys and tab stop.
        <button
          key={value}
          type="button"
          role="radio"
          aria-checked={value === mode}
          aria-disabled={isLocked || undefined}
          data-radio-value={value}
          tabIndex={value === mode ? 0 : -1}
          onClick={() => choose(value)}
          className="flex items-center gap-3 rounded-card border border-border px-4 py-2.5 transition-colors duration-80 usable:hover:bg-hover unusable:cursor-not-allowed aria-checked:border-primary"
          {...heldBack(readOnlyReason)}
        >
          <span
            className={cx(
              'size-4 shrink-0 rounded-full',
              value === mode ? 'border-5 border-primary' : 'border border-edge',
            )}
          />
          <ShareRowText primary={label} secondary={hint(noun)} />
        </button>
      ))}
    </div>
  )
}

type PeopleProps = {
  readonly people: readonly SharePerson[]
  readonly readOnlyReason: string | null
  readonly removingId: string | null
  readonly onRemove: (person: SharePerson) => void
}

/** The first person manages the item, and can't be removed. */
export function ItemSharePeopleList({ people, readOnlyReason, removingId, onRemove }: PeopleProps) {
  return (
    <PeopleWithAccess>
      {people.map((person, index) => {
        const name = sharePersonName(person)
        const removeLabel = copy.shareRemovePersonLabel(name)
        return (
          <li
            key={person.userId}
            ref={passFocusOn}
            aria-busy={person.userId === removingId}
            className={SHARE_ROW_CLASS}
          >
            <ShareFace id={person.userId} name={name} />
            <ShareRowText primary={name} secondary={person.email} />
            {person.isOwner && <Pill tone="gray">{copy.SHARE_OWNER_TAG}</Pill>}
            {index > 0 && (
              <FoundationButton
                iconOnly
                size="sm"
                aria-label={removeLabel}
                data-tip={removeLabel}
                aria-disabled={removingId !== null || undefined}
                busy={person.userId === removingId}
                disabledReason={readOnlyReason}
                onClick={() => onRemove(person)}
              >
                <CallIcon name="x" className="size-4" />
              </FoundationButton>
            )}
          </li>
        )
      })}
    </PeopleWithAccess>
  )
}

type AddProps = {
  readonly listed: readonly SharePerson[]
  /** Resolves true when the person was added. */
  readonly onAdd: (candidate: ShareCandidate) => Promise<boolean>
}

export function ShareSheetAdd({ listed, onAdd }: AddProps) {
  const { candidates, isLoading, error, refetch } = useItemSharingCandidates()
  const [query, setQuery] = useState('')
  const [isAdding, setIsAdding] = useState(false)
  const rootRef = useRef<HTMLDivElement>(null)
  const { searchLabel, membersPlaceholder, addError, addNoResults, addHeading } = copy.SHARE_SHEET_COPY
  const key = searchKey(query)

  // In a low window, the results would lie below the edge of the dialog.
  // biome-ignore lint/correctness/useExhaustiveDependencies: they come later than the key.
  useEffect(() => {
    if (key) rootRef.current?.scrollIntoView?.({ block: 'nearest' })
  }, [key, isLoading])

  async function add(candidate: ShareCandidate) {
    const field = rootRef.current?.querySelector('input')
    field?.focus() // The pressed row is about to go.
    field?.select() // The next name replaces this one.
    setIsAdding(true)
    if (await onAdd(candidate)) setQuery((typed) => (typed === query ? '' : typed))
    setIsAdding(false)
  }

  function results() {
    if (isLoading) return <RowSkeleton />
    if (error) return <ErrorStrip message={addError} onRetry={refetch} />
    const found = candidates
      .filter(({ id }) => !listed.some(({ userId }) => userId === id))
      .filter(({ name, secondary }) => matches(key, name) || matches(key, secondary ?? ''))
    if (found.length === 0)
      return (
        <p role="status" className="text-muted">
          {addNoResults}
        </p>
      )
    return (
      <ul aria-label={addHeading} className="max-h-44 overflow-y-auto">
        {found.map((candidate) => (
          <li key={candidate.id}>
            <button
              type="button"
              disabled={isAdding}
              aria-busy={isAdding}
              onClick={() => add(candidate)}
              className={cx(
                SHARE_ROW_CLASS,
                'w-full rounded-control px-2 usable:hover:bg-hover focus-visible:-outline-offset-2',
              )}
            >
              <ShareFace {...candidate} />
              <ShareRowText primary={candidate.name} />
            </button>
          </li>
        ))}
      </ul>
    )
  }

  return (
    <div ref={rootRef} className="grid gap-2">
      <FoundationSearchField
        size="compact"
        label={searchLabel}
        placeholder={membersPlaceholder}
        autoComplete="off"
        value={query}
        onChange={setQuery}
      />
      {key && results()}
    </div>
  )
}
