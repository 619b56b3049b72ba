/*
 * Draws one rule as a list item that a transparent button covers from edge to edge. The text above
 * that button lets the pointer through, so a press on it opens the rule, while buttons inside the
 * text still take their own presses. Opening and toggling are left to the parent, which also
 * supplies the pill and the menu as finished nodes. When the row unmounts, it passes the focus to
 * the element that the parent names at that moment.
 */
import { type ReactNode, useLayoutEffect } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { inboxAge } from '../../../renderer/shared/dates/inbox-age'
import { restoreFocus } from '../../../renderer/shared/focus/restore-focus'
import { useLatest } from '../../../renderer/shared/use-latest'
import { ActiveSwitch } from '../builder/active-switch'
import { RecipeSentence } from '../builder/recipe-sentence'
import type { AutomationRule } from '../recipe/recipe'
import { recipeKeys, ruleAccessibleName } from '../recipe/recipe-words'
import { firstConditionProblem, unreadableConditionReason } from '../recipe/translate-conditions'

/**
 * Takes the place of the sentence when a rule has no recipe. Such a rule can't be opened here
 * unless it is inherited, but its switch and menu stay usable where it isn't.
 */
const UNREADABLE = "This automation can't be shown in this version of Vemra. It stays as it is."

type RuleRowProps = {
  readonly rule: AutomationRule
  /** It only keeps the place of a rule that has gone. */
  readonly isGap: boolean
  /** Of the place that the rule belongs to. */
  readonly homeName: string
  /**
   * Called for inherited rules too, where the button is labelled as a way to view the rule in its
   * home place.
   */
  readonly onOpen: () => void
  /**
   * Gets no new value: the parent works it out from the rule. The row keeps no state, so the On or
   * Off text changes once a changed rule is passed in.
   */
  readonly onToggle: () => void
  readonly pill: ReactNode
  readonly menu: ReactNode
  /** What takes the focus when the row goes with it. */
  readonly focusAfter: () => HTMLElement | null | undefined
}

/** The whole row is one button. Its other controls lie above that. */
export function RuleRow({ rule, isGap, homeName, onOpen, onToggle, pill, menu, focusAfter }: RuleRowProps) {
  const { recipe, enabled, inherited, name, updatedAt } = rule
  const ruleName = ruleAccessibleName(rule)
  // Without a recipe this is falsy as well, so the warning below reads `recipe.conditions` only
  // when there is a recipe.
  const problem = recipe && firstConditionProblem(recipe.conditions)
  // The cleanup below calls the newest `focusAfter` through this ref. With the function itself as
  // the effect's dependency, a new function from the parent would run the cleanup on a row that is
  // still there, and move the focus.
  const latestFocus = useLatest(focusAfter)
  // A gap may close once somebody has scrolled on, and the list must not jump back.
  useLayoutEffect(() => () => restoreFocus(() => latestFocus.current(), { preventScroll: true }), [latestFocus])

  // A gap is hidden by visibility and not removed, so it keeps its height while its controls can't
  // be pressed or focused. The covering button comes first and the other parts are positioned
  // after it, which is what puts them on top.
  return (
    <li
      className={cx(
        'relative flex items-center gap-4 px-4 py-3 has-[>button:hover]:bg-hover has-[>button:hover]:[--muted:var(--secondary)]',
        isGap && 'invisible',
      )}
    >
      <button
        type="button"
        data-rule-row
        aria-label={inherited ? `View ${ruleName} on ${homeName}` : `Edit automation ${ruleName}`}
        disabled={!inherited && !recipe}
        onClick={onOpen}
        className="absolute inset-0 rounded-card -outline-offset-2"
      />
      <div className="pointer-events-none relative grid min-w-0 flex-1 grid-cols-1 justify-items-start gap-1.5 [&_button]:pointer-events-auto">
        {name?.trim() && (
          <span dir="auto" className="max-w-full truncate type-strong">
            {name}
          </span>
        )}
        {recipe ? <RecipeSentence {...recipeKeys(recipe)} /> : <p className="text-secondary">{UNREADABLE}</p>}
        {problem && <p className="text-destructive type-caption">{unreadableConditionReason(recipe.conditions)}</p>}
        <div className="flex max-w-full flex-wrap items-center gap-x-3 text-muted type-caption">
          {pill}
          {updatedAt && <span>Updated {inboxAge(updatedAt, Date.now())}</span>}
        </div>
      </div>
      <span className={cx('pointer-events-none relative type-caption', enabled ? 'text-accent' : 'text-secondary')}>
        {enabled ? 'On' : 'Off'}
      </span>
      {!inherited && (
        <div className="relative flex items-center gap-2">
          <ActiveSwitch checked={enabled} label={`${enabled ? 'Disable' : 'Enable'} ${ruleName}`} onToggle={onToggle} />
          {menu}
        </div>
      )}
    </li>
  )
}
