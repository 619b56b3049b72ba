/*
 * Draws the small marks beside an advertisement's name and figures. Tags, angles and warnings all
 * end in `Flag`, which cuts long text, while its callers pick the tone. A tag's tone comes from a
 * fixed table, an angle's from the context that `useAngleTone` reads. The weekly change goes its
 * own way, through `wowTag`.
 */
import type { ReactNode } from 'react'
import { TONE_CLASS } from '../../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../../renderer/shared/cx'
import { A2uiWeeklyGridChangeTagText } from '../../../charts/changes/change-cells'
import type { Ad, AdTag } from '../records'
import { NO_VALUE } from '../value-texts'
import { wowTag } from '../wow-tag'
import { useAngleTone } from './angle-tones'

const MAKER_UNKNOWN_TEXT = 'Maker unknown'

const TAGS: Readonly<Record<AdTag, { readonly label: string; readonly tone: string }>> = {
  new_winner: { label: 'New winner', tone: TONE_CLASS.green },
  winner: { label: 'Winner', tone: TONE_CLASS.green },
  traction: { label: 'Traction', tone: TONE_CLASS.blue },
  top_spender: { label: 'Top spender', tone: TONE_CLASS.gray },
}

type WowDeltaProps = {
  readonly pct: number | null
  /**
   * Handed on to `wowTag`. The KPI tracker sets it for the figures that `isCostMetric` picks out.
   */
  readonly cost?: boolean
  /** Says that there was nothing to compare with. */
  readonly newWhenMissing?: boolean
}

/** The change since the week before, beside its figure. */
export function WowDelta({ pct, cost = false, newWhenMissing = false }: WowDeltaProps) {
  const tag = wowTag(pct, cost)
  if (tag) return <A2uiWeeklyGridChangeTagText change={tag} />
  return <span className="text-muted type-caption">{newWhenMissing ? 'new' : NO_VALUE}</span>
}

type AdMarksProps = {
  readonly ad: Pick<Ad, 'tag' | 'angle'>
  readonly detail: string | null
  /**
   * Kept apart from `detail`, which can have text without a maker, such as the code on a winning
   * ad's tile.
   */
  readonly makerKnown: boolean
  readonly className: string
}

export function AdMarks({ ad: { tag, angle }, detail, makerKnown, className }: AdMarksProps) {
  return (
    <div className={className}>
      <TagFlag tag={tag} />
      {angle && <AngleChip angle={angle} />}
      {detail && <span className="text-muted type-caption">{detail}</span>}
      {!makerKnown && <span className="text-muted type-caption">{MAKER_UNKNOWN_TEXT}</span>}
    </div>
  )
}

export function TagFlag({ tag }: { readonly tag: AdTag | null }) {
  // A `null` tag draws nothing, so callers need no check of their own.
  return tag && <Flag tone={TAGS[tag].tone}>{TAGS[tag].label}</Flag>
}

/**
 * A component of its own because of the hook: `AdMarks` draws it only when there is an angle, and
 * a hook must not be called under a condition.
 */
export function AngleChip({ angle }: { readonly angle: string }) {
  return <Flag tone={useAngleTone(angle)}>{angle}</Flag>
}

/** Something to look into. */
export function ToneFlag({ children }: { readonly children: ReactNode }) {
  return <Flag tone={TONE_CLASS.red}>{children}</Flag>
}

export function Flag({ tone, children }: { readonly tone: string; readonly children: ReactNode }) {
  return (
    <span
      data-tip-cut
      className={cx('inline-block max-w-56 truncate rounded-tick px-1.5 align-bottom type-caption', tone)}
    >
      {children}
    </span>
  )
}
