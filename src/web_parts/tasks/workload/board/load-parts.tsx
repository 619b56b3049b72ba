/*
 * Shows a person's work against their hours, and lets those hours be changed. `PersonLoad` makes
 * the text from a row or a block and chooses between plain text and a button with a menu. A pick
 * travels up through `CapacityChooser`, and the new hours and the saving state come back as props,
 * so the open state of the menu is the one thing stored here. The meter and the avatar are
 * separate pieces that a layout can place next to it.
 */
import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { WORKLOAD_CAPACITY_CHOICES } from '../../../../bridge/tasks/workload'
import { heldBack } from '../../../../renderer/shared/controls/held-back'
import { cx } from '../../../../renderer/shared/cx'
import { PersonMark } from '../../../../renderer/shared/faces/person-mark'
import { usePersonPhoto } from '../../../../renderer/shared/faces/person-photo'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { FoundationSpinner } from '../../../kit/controls/foundation-spinner'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import type { PeopleBlock, WorkloadPerson, WorkloadRow } from '../model/workload-rows'
import {
  capacityButtonLabel,
  capacityChoiceText,
  capacityMenuTitle,
  meterPercent,
  railLoadText,
  WORKLOAD_REDESIGN_COPY,
} from '../workload-copy'

/**
 * The load is in milliseconds and the capacity in hours. `meterPercent` takes them in these units,
 * so neither is converted beforehand.
 */
type WorkloadMeterProps = {
  readonly valueMs: number
  readonly capacityHours: number
  /**
   * Decided by the caller and used for the colour alone; the width doesn't depend on it.
   */
  readonly over: boolean
  readonly className?: string
}

/** How much of some hours a load fills. The figures stand beside it, so screen readers skip it. */
export function WorkloadMeter({ valueMs, capacityHours, over, className }: WorkloadMeterProps) {
  return (
    <span
      aria-hidden
      data-testid="workload-meter"
      className={cx('block h-1 overflow-hidden rounded-full bg-selected', className)}
    >
      <span
        className={cx('block h-full rounded-full', over ? 'bg-destructive' : 'bg-accent')}
        style={{ width: `${meterPercent(valueMs, capacityHours)}%` }}
      />
    </span>
  )
}

export function WorkloadAvatar({ person: { userId, label } }: { readonly person: WorkloadPerson }) {
  // Called before the branch, also with a null id, because React needs the same hooks in the same
  // order on each render.
  const photo = usePersonPhoto(userId)
  // The row of nobody gets an empty dashed ring in place of a face.
  if (userId === null)
    return <span aria-hidden className="size-7.5 shrink-0 rounded-full border border-edge border-dashed" />
  return <PersonMark name={label} picture={photo} size={30} ring={false} />
}

/** Changes somebody's weekly hours. */
export type CapacityChooser = {
  /**
   * Those whose new hours are still being saved. Their button shows a spinner instead of the
   * chevron.
   */
  readonly savingUserIds: ReadonlySet<string>
  /** Null for who may only read them. */
  readonly choose: ((userId: string, hours: number, name: string) => void) | null
}

type PersonLoadProps = {
  readonly of: WorkloadRow | PeopleBlock
  readonly capacity: CapacityChooser
}

/** A person's work in the visible weeks against their hours, which can be changed here. */
export function PersonLoad({ of: row, capacity: { savingUserIds, choose } }: PersonLoadProps) {
  const { person, capacityHours, capacityTotalHours, totalMs, over } = row
  // With either figure missing there is nothing to measure against, so the load isn't shown at
  // all.
  if (capacityHours === null || capacityTotalHours === null) return null
  // The total hours go into this text, next to the total work. The weekly hours go to the button
  // instead, where they mark the current choice in the menu.
  const loadText = railLoadText(totalMs, capacityTotalHours)
  const { userId, label } = person
  // Plain text for a viewer who may not change hours, and for the row of nobody, which has no user
  // to save them for.
  if (!choose || userId === null) {
    return <span className={cx('tabular-nums type-caption', over ? 'text-destructive' : 'text-muted')}>{loadText}</span>
  }
  return (
    <WorkloadV3CapacityButton
      name={label}
      weeklyHours={capacityHours}
      loadText={loadText}
      over={over}
      saving={savingUserIds.has(userId)}
      onChoose={(hours) => choose(userId, hours, label)}
    />
  )
}

type CapacityButtonProps = {
  readonly name: string
  readonly weeklyHours: number
  readonly loadText: string
  readonly over: boolean
  readonly saving: boolean
  /**
   * Called for hours that differ from `weeklyHours`. Picking the checked choice again does
   * nothing, so it starts no save.
   */
  readonly onChoose: (hours: number) => void
}

/**
 * The visible text is just the load, so the button's accessible name is built from the person, the
 * weekly hours and the load together. The menu repeats its title as visible text, hidden from
 * screen readers because the menu's label already says it.
 */
function WorkloadV3CapacityButton({ name, weeklyHours, loadText, over, saving, onChoose }: CapacityButtonProps) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <button
        ref={buttonRef}
        type="button"
        aria-label={capacityButtonLabel(name, weeklyHours, loadText)}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-busy={saving || undefined}
        onClick={() => setOpen(!isOpen)}
        {...heldBack(saving ? WORKLOAD_REDESIGN_COPY.capacitySaving : null)}
        className={cx(
          '-mx-1.5 inline-flex min-h-6 items-center gap-1 rounded-control px-1.5 tabular-nums type-caption usable:hover:bg-hover chosen:bg-selected any-pointer-coarse:min-h-11',
          over ? 'text-destructive' : 'text-muted hover:text-secondary',
        )}
      >
        {loadText}
        {saving ? <FoundationSpinner size="xs" tone="secondary" /> : <StripIcon icon={ChevronDown} size={12} />}
      </button>
      <Menu
        anchorRef={buttonRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        ariaLabel={capacityMenuTitle(name)}
        hugContent="narrow"
        touchTargets="coarse"
      >
        <div aria-hidden className="px-3.5 py-1.5 text-muted type-caption">
          {capacityMenuTitle(name)}
        </div>
        {WORKLOAD_CAPACITY_CHOICES.map((hours) => (
          <MenuItem
            key={hours}
            role="menuitemradio"
            checked={hours === weeklyHours}
            showLeadingCheck
            checkSide="end"
            onSelect={() => hours !== weeklyHours && onChoose(hours)}
          >
            {capacityChoiceText(hours)}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
