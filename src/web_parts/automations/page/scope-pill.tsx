/*
 * Shows the place of a rule as a glyph with a name, and lets the person move the rule from there.
 * An inherited rule gets the plain text only, any other a button that opens the popover with the
 * tree of destinations. Whether the popover is open is the parent's state: a press only asks for
 * the change through `onOpen` or `onClose`.
 */
import { ChevronDown } from 'lucide-react'
import { useRef } from 'react'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { ButtonUnderText } from '../builder/button-under-text'
import type { AutomationDestination } from '../recipe/automation-requests'
import type { AutomationRule } from '../recipe/recipe'
import { ruleAccessibleName } from '../recipe/recipe-words'
import { ruleLocation } from './destinations'
import { type EditorMode, MoveTreePopover, type OnRulesChanged } from './move-tree-popover'
import { PlaceGlyph } from './place-glyph'

const STILL_LOADING = 'Locations are still loading — try again in a moment'
/**
 * Shared by the plain text and the text inside the button, so that both forms look alike in a row.
 */
const PILL_CLASS = 'inline-flex min-h-6 min-w-0 items-center gap-1.5 rounded-control type-caption text-secondary'

type ScopePillProps = {
  readonly rule: AutomationRule
  /** Of the place. */
  readonly name: string
  readonly destinations: readonly AutomationDestination[]
  /**
   * While false, the button is held back with the loading sentence, and the popover isn't rendered
   * even if `open` is true.
   */
  readonly canReScope: boolean
  readonly open: boolean
  readonly mode: EditorMode
  readonly inherited: boolean
  readonly onOpen: () => void
  readonly onClose: () => void
  readonly onChanged: OnRulesChanged
}

/** Where a rule lives. Pressing it moves the rule. */
export function ScopePill(props: ScopePillProps) {
  const { rule, name, destinations, canReScope, open, mode, inherited, onOpen, onClose, onChanged } = props
  const anchorRef = useRef<HTMLButtonElement>(null)
  // The narrowest place wins: a rule with both a `listId` and a `spaceId` counts as one of the
  // list. Without a list or a folder it is taken to belong to the space.
  const kind = rule.listId ? 'listId' : rule.folderId ? 'folderId' : 'spaceId'
  // For a place named Design, a folder reads "Design → all lists", a space "Design · space-wide"
  // and a list just "Design".
  const qualifier = { listId: '', folderId: ' → all lists', spaceId: ' · space-wide' }[kind]
  const content = (
    <>
      <PlaceGlyph kind={kind} name={name} />
      <span dir="auto" data-tip-cut className="truncate">
        {name + qualifier}
      </span>
    </>
  )
  // This return has to stay below `useRef`, since React needs the same hooks in the same order on
  // each render.
  if (inherited) return <span className={PILL_CLASS}>{content}</span>

  return (
    <>
      <ButtonUnderText
        ref={anchorRef}
        label={`Change location for ${ruleAccessibleName(rule)}`}
        value={name + qualifier}
        aria-haspopup="dialog"
        aria-expanded={open}
        onClick={open ? onClose : onOpen}
        {...heldBack(canReScope ? null : STILL_LOADING)}
        boxClassName="-mx-1"
        className="rounded-control -outline-offset-2 transition-colors duration-80 usable:hover:bg-hover unusable:cursor-not-allowed any-pointer-coarse:min-h-11"
        textClassName={cx(PILL_CLASS, 'px-1', !canReScope && 'opacity-60')}
      >
        {content}
        <StripIcon icon={ChevronDown} size={12} className="shrink-0" />
      </ButtonUnderText>
      {open && canReScope && (
        <MoveTreePopover
          anchorRef={anchorRef}
          ruleId={rule.id}
          ruleName={ruleAccessibleName(rule)}
          initialLocation={ruleLocation(rule)}
          {...{ destinations, mode, onClose, onChanged }}
        />
      )}
    </>
  )
}
