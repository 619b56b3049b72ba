// The rules of one place, with those that reach it from the places around it, and what they did.
import { Bot, Plus } from 'lucide-react'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useSteady } from '../../../renderer/shared/controls/use-steady'
import { restoreFocus } from '../../../renderer/shared/focus/restore-focus'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { FailedState } from '../../../renderer/shared/states/failed-state'
import { Bone, SkeletonStatus } from '../../../renderer/shared/states/skeleton'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { FoundationEmptyState } from '../../kit/controls/foundation-surfaces'
import { Tabs } from '../../kit/controls/tabs'
import { useToast } from '../../kit/overlays/toasts'
import { AutomationActivity } from '../activity/automation-activity'
import { type AutomationDestination, isOutcomeOpen, messageOf, updateAutomation } from '../recipe/automation-requests'
import type { AutomationLocation, AutomationRule } from '../recipe/recipe'
import { ruleDestination, ruleGroup } from './destinations'
import type { EditorMode, OnRulesChanged } from './move-tree-popover'
import { RuleMenu } from './rule-menu'
import { RuleRow } from './rule-row'
import { ScopePill } from './scope-pill'
import { useRules } from './use-rules'

/**
 * Ends in a colon and a space because the reason is appended to it directly.
 */
const REFRESH_FAILED = 'The change was made, but refresh failed: '

type AutomationManageProps = {
  readonly location: AutomationLocation
  readonly locationName: string
  /**
   * May be empty. The rules still show then, but they can't be given another place from here.
   */
  readonly destinations: readonly AutomationDestination[]
  readonly onAdd: () => void
  readonly onEdit: (rule: AutomationRule) => void
  /**
   * Used in place of `onEdit` for a rule that reaches this place from one around it. Such a rule
   * is opened where it lives.
   */
  readonly onOpenInherited: (rule: AutomationRule) => void
  /** The person follows a run to its task. */
  readonly onLeave: () => void
}

/**
 * Reads the rules and shows one of four things: a failure, the skeleton, the empty state or the
 * list. A failure fills the panel just while there are no rules to show. Once there are some, they
 * stay, and `RuleList` tells of a failed refresh in a toast.
 */
export function AutomationManage(props: AutomationManageProps) {
  const { location, locationName, onAdd, onLeave } = props
  const { rules, error, reading, read } = useRules(location)
  // Lives as long as this mount, so a new mount after a save starts on the rules again.
  const [tab, setTab] = useState('rules')
  // Serves twice: it takes the focus after a mount, and it is where the focus goes when a row has
  // gone and no other is left.
  const addRef = useRef<HTMLButtonElement>(null)
  // Mounted afresh after a save or in another place, where the row that had the focus is gone.
  useEffect(() => restoreFocus(() => addRef.current), [])

  return (
    <Tabs
      ariaLabel={`Automations of ${locationName}`}
      tabDomId={(id) => `automations-tab-${id}`}
      panelDomId={(id) => `automations-panel-${id}`}
      activeId={tab}
      onTabChange={setTab}
      listClassName="justify-between"
      trailing={
        <FoundationButton ref={addRef} tone="primary" className="mb-2" onClick={onAdd}>
          <StripIcon icon={Plus} size={16} />
          New automation
        </FoundationButton>
      }
      tabs={[
        {
          id: 'rules',
          label: 'Rules',
          panel: (
            <>
              {!rules && error && (
                <FailedState busy={reading} onRetry={() => void read()}>
                  {error}
                </FailedState>
              )}
              {!rules && !error && <RulesSkeleton />}
              {rules?.length === 0 && (
                <FoundationEmptyState
                  icon={<Bot strokeWidth={1.5} />}
                  title="No automations yet"
                  description={`Say what should happen by itself in ${locationName}, such as “When Status changed then Update priority”.`}
                />
              )}
              {rules && rules.length > 0 && (
                <RuleList {...props} rules={rules} read={read} focusAdd={() => addRef.current} />
              )}
            </>
          ),
        },
        {
          id: 'activity',
          label: 'Activity',
          panel: (
            <AutomationActivity active={tab === 'activity'} location={location} rules={rules ?? []} onLeave={onLeave} />
          ),
        },
      ]}
    />
  )
}

type RuleListProps = AutomationManageProps & {
  readonly rules: readonly AutomationRule[]
  /**
   * Resolves to the reason when the rules could not be read, and to null when they were.
   */
  readonly read: () => Promise<string | null>
  readonly focusAdd: () => HTMLElement | null
}

/**
 * Turns the newest rules into what is on the screen, in steps: gaps are put back for rows that
 * have just gone, an open picker may hold an older list in place of that, and the result is
 * grouped by place. Changes made by the switch, the pill and the menu all come back through
 * `onChanged`, which reads the rules again.
 */
function RuleList(props: RuleListProps) {
  const { rules: newest, read, location, locationName, destinations, onEdit, onOpenInherited, focusAdd } = props
  const listRef = useRef<HTMLDivElement>(null)
  const { showToast } = useToast()
  /** Its row stays as a gap until the hand rests, or the next press would reach another rule. */
  const hasGone = ({ id }: AutomationRule) => !newest.some((rule) => rule.id === id)
  const steady = useSteady(newest, ({ id }) => id)
  /** Gaps included: each stays below the row that it stood below. `steady` can't say which: it has new copies last. */
  const lastShown = useRef(newest)
  // Starts from the newest order and puts the gaps into it. If A, B, C were shown and B has gone,
  // A sets `below` to 1, B goes in at 1 and raises it to 2, and C is then found at 2. The order is
  // A, B, C again.
  const withGaps = [...newest]
  // Where the next gap goes: straight after the last row that is still there. It is 0 until one is
  // met, so a gap at the top stays at the top.
  let below = 0
  for (const rule of lastShown.current) {
    // The search can't fail, because a rule that has not gone is in `newest`, with which
    // `withGaps` began. It runs over `withGaps` so that the index counts the gaps put in so far.
    if (!hasGone(rule)) below = withGaps.findIndex(({ id }) => id === rule.id) + 1
    else if (steady.some(({ id }) => id === rule.id)) withGaps.splice(below++, 0, rule)
  }
  // Comes after the gaps are in, so a list that is held for an open picker includes them.
  const { slot, setSlot, rules, moved, setMoved } = useEditorSlot(withGaps)
  // Has no dependencies and so runs after each commit. Rendering reads the list that was on the
  // screen before, and this one becomes the next render's starting point.
  useLayoutEffect(() => {
    lastShown.current = rules
  })

  // `setMoved` comes before the read, so that the edited row can name its new place while the list
  // is still on its way. A caller that can't say that its change was made has to pass its own
  // `failed`, or the toast would claim it.
  const onChanged: OnRulesChanged = async ({ moved: rule, failed = REFRESH_FAILED } = {}) => {
    if (rule) setMoved(rule)
    const failure = await read()
    if (failure) showToast({ message: failed + failure, tone: 'error' })
  }
  const toggle = useToggle(onChanged)
  const canReScope = destinations.length > 0

  /** The row that takes the place of one that has gone. */
  function focusAfter(index: number) {
    // Asks the page at the moment of the call, when the row in question may already be disabled.
    // Disabled rows don't match.
    const rows = listRef.current?.querySelectorAll<HTMLElement>('[data-rule-row]:enabled') ?? []
    // The index is cut to the last row: 2 among two rows gives the second. With no rows it becomes
    // -1, which finds nothing, and the focus goes to the "New automation" button.
    return rows[Math.min(index, rows.length - 1)] ?? focusAdd()
  }

  const shown = { location, name: locationName }
  // The index is taken before grouping, so it counts through the whole list and not within one
  // section.
  const placed = rules.map((rule, index) => ({ rule, index, group: ruleGroup(rule, destinations, shown) }))
  // A map keeps a key where it was first put, so the sections stand in the order in which their
  // first rules come.
  const groups = new Map(placed.map(({ group }) => [group.key, group.heading]))
  return (
    <div ref={listRef} className="grid grid-cols-1 gap-6">
      {[...groups].map(([key, heading]) => (
        <section key={key} aria-label={heading ?? locationName}>
          {heading && <h3 className="mb-2 text-secondary type-caption">{heading}</h3>}
          <ul className="grid grid-cols-1 divide-y divide-divider rounded-card border border-border">
            {placed
              .filter(({ group }) => group.key === key)
              .map(({ rule: read, index }) => {
                // Here `read` is the rule as the list has it, and hides the function of that name.
                const isEdited = slot?.ruleId === read.id
                // While its picker is open, the row shows the server's answer to the last move.
                // `inherited` still comes from the list, so a press on the row keeps its meaning.
                // The section was worked out from the listed rule, so the row does not jump to
                // another one either.
                const rule = isEdited && moved ? { ...moved, inherited: read.inherited } : read
                // A place that is not among the destinations goes by the name of the place shown.
                const homeName = ruleDestination(rule, destinations)?.label ?? locationName
                return (
                  <RuleRow
                    key={rule.id}
                    rule={rule}
                    isGap={hasGone(rule) && !isEdited}
                    homeName={homeName}
                    onOpen={() => (rule.inherited ? onOpenInherited(rule) : onEdit(rule))}
                    onToggle={() => void toggle(rule)}
                    focusAfter={() => focusAfter(index)}
                    pill={
                      <ScopePill
                        rule={rule}
                        name={homeName}
                        destinations={destinations}
                        canReScope={canReScope}
                        open={isEdited}
                        mode={isEdited ? slot.mode : 'move'}
                        inherited={rule.inherited}
                        onOpen={() => setSlot({ ruleId: rule.id, mode: 'move' })}
                        onClose={() => setSlot(null)}
                        onChanged={onChanged}
                      />
                    }
                    menu={
                      <RuleMenu
                        rule={rule}
                        onEdit={() => onEdit(rule)}
                        // Without places there is no picker, and so nothing that would end the slot.
                        onDuplicated={({ id }) => canReScope && setSlot({ ruleId: id, mode: 'duplicate' })}
                        onChanged={onChanged}
                      />
                    }
                  />
                )
              })}
          </ul>
        </section>
      ))}
    </div>
  )
}

/** One write of a rule at a time. The switch follows the list, once that has been read again. */
function useToggle(onChanged: OnRulesChanged) {
  const { showToast } = useToast()
  // One set for the life of the component. It is not state, because a second press must see the
  // first one before any new render.
  const underWay = useRef(new Set<string>()).current
  return async function toggle({ id, enabled }: AutomationRule) {
    // A second press is dropped, not queued. The id stays in the set until the list has been read
    // again, so the next press starts from the newer `enabled`.
    if (underWay.has(id)) return
    underWay.add(id)
    try {
      // Sends the wanted value and not a request to flip. A rule shown as on is sent `enabled:
      // false`, whatever it has become on the server since.
      await updateAutomation(id, { enabled: !enabled }, beginWork().workspaceId)
      await onChanged()
    } catch (error) {
      showToast({ message: messageOf(error), tone: 'error' })
      // Here the write may have taken effect in spite of the error, so the rules are read again to
      // show which it was. After a plain failure the list still holds.
      if (isOutcomeOpen(error)) await onChanged({ failed: '' })
    } finally {
      // Runs after success and failure alike. Without it the switch of this rule would ignore each
      // later press.
      underWay.delete(id)
    }
  }
}

/**
 * `ruleId` may name a new copy that the list does not have yet. `mode` decides whether the picker
 * waits for "Move here" or writes with each choice.
 */
type EditorSlot = { readonly ruleId: string; readonly mode: EditorMode }

/**
 * The rule whose location picker is open. Meanwhile the list stands still: a copy that is being placed may have left
 * this place, and its row must not go before the person has finished.
 */
function useEditorSlot(newest: readonly AutomationRule[]) {
  const [slot, setSlotTo] = useState<EditorSlot | null>(null)
  const [held, setHeld] = useState<{ readonly ruleId: string; readonly rules: readonly AutomationRule[] } | null>(null)
  const [moved, setMoved] = useState<AutomationRule | null>(null)
  // Sets state while rendering, which makes React render again at once, and the check on `held`
  // ends that after one round. Holding waits until the list has the rule: a new copy opens its
  // slot first and appears with a later read, and a list held too early would never show it.
  if (slot && held?.ruleId !== slot.ruleId && newest.some(({ id }) => id === slot.ruleId)) {
    setHeld({ ruleId: slot.ruleId, rules: newest })
  }
  // Lets go of the held list and of the last move as well. Opening a second rule's picker
  // therefore starts from the newest rules, and closing shows them.
  function setSlot(next: EditorSlot | null) {
    setSlotTo(next)
    setHeld(null)
    setMoved(null)
  }
  return { slot, setSlot, rules: held?.rules ?? newest, moved, setMoved }
}

/**
 * The bones are hidden from assistive technology, which gets the status text.
 */
function RulesSkeleton() {
  return (
    <>
      <SkeletonStatus>Loading automations…</SkeletonStatus>
      <div aria-hidden className="grid gap-3">
        {['first', 'second', 'third'].map((row) => (
          <Bone key={row} className="h-18" />
        ))}
      </div>
    </>
  )
}
