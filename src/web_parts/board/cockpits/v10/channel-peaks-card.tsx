/*
 * Draws a client's channel lines and peaks with a row of switches that turn single lines on and
 * off. The sample decides which lines can be drawn at all, the reader's choice narrows them, and
 * the resulting set of line keys goes both to the switches and to the plot, so the two agree. A
 * press travels back up as a key and replaces the choice as a whole. While some line can be drawn,
 * at least one stays visible.
 */
import { type ReactNode, useMemo, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { chartSeriesFill } from '../../charts/chart-series-fill'
import { ChannelPeaksPlot, PEAK_FILL } from '../../charts/cockpits/channel-peaks-plot'
import {
  type ChannelLineKind,
  type ChannelPeaksSample,
  KIND_LABEL,
  KINDS,
  lineKey,
  PEAKS_NATURAL_LABEL,
  PEAKS_PLANNED_LABEL,
} from '../channel-peaks'
import { CapacityCockpitChip } from '../shared/capacity-cockpit-chip'
import {
  CHANNEL_SOURCE_LABEL,
  LAST_LINE_HINT_ID,
  noSeriesReason,
  notActiveTip,
  PEAKS_LAST_LINE_HINT,
  PEAKS_NOT_ACTIVE,
  PEAKS_TITLE,
} from './cockpit-v10-copy'

const TITLE_ID = 'channel-peaks-title'

/** The lines of active channels that have a figure. */
function drawableKeys({ channels, lines }: ChannelPeaksSample): ReadonlySet<string> {
  const active = new Set(channels.filter((channel) => channel.active).map(({ id }) => id))
  // A 0 is a figure and a null is a gap: values of [null, 0] can be drawn, while [null, null] and
  // an empty list can't.
  const drawable = lines.filter(({ channel, values }) => active.has(channel) && values.some((value) => value !== null))
  return new Set(drawable.map(({ channel, kind }) => lineKey(channel, kind)))
}

interface ChannelPeaksCardProps {
  readonly sample: ChannelPeaksSample
  readonly clientLabel: string
  readonly size?: { readonly width: number; readonly height: number }
}

export function CockpitV10ChannelPeaks({ sample, clientLabel, size }: ChannelPeaksCardProps) {
  // Null until the first press that counts, and until then all drawable lines show.
  const [chosen, setChosen] = useState<ReadonlySet<string> | null>(null)
  const drawable = useMemo(() => drawableKeys(sample), [sample])
  const visible = useMemo(() => {
    // Chosen keys that the present sample can't draw are left out, and if none remains, all
    // drawable lines show again. With a and b chosen and only b and c drawable, b alone shows;
    // with only c drawable, c shows. The choice itself isn't trimmed here, so a line can come back
    // with a later sample.
    const kept = new Set([...(chosen ?? [])].filter((key) => drawable.has(key)))
    return kept.size > 0 ? kept : drawable
  }, [chosen, drawable])
  function toggle(key: string) {
    // It starts from what shows, not from what was chosen, so the first press on one of three
    // lines leaves the other two.
    const next = new Set(visible)
    if (!drawable.has(key)) return
    // Set.delete answers false when the key wasn't in the set, and the key is then added.
    if (!next.delete(key)) next.add(key)
    // Turning off the last line would leave an empty set, which isn't stored, so the line stays.
    if (next.size > 0) setChosen(next)
  }
  return (
    <section aria-labelledby={TITLE_ID} className="grid min-w-0 gap-3">
      <div className="flex items-center gap-2">
        <h2 id={TITLE_ID} className="type-heading">
          {PEAKS_TITLE}
        </h2>
        <CapacityCockpitChip label={clientLabel} />
      </div>
      <ChannelPeaksToggles {...{ sample, clientLabel, visible, drawable }} onToggle={toggle} />
      <p className="flex gap-4 text-secondary type-caption">
        <PeakLegend fill={PEAK_FILL.natural}>{PEAKS_NATURAL_LABEL} peak</PeakLegend>
        <PeakLegend fill={PEAK_FILL.planned}>{PEAKS_PLANNED_LABEL} peak</PeakLegend>
      </p>
      <ChannelPeaksPlot sample={sample} clientLabel={clientLabel} visible={visible} {...(size && { size })} />
    </section>
  )
}

function PeakLegend({ fill, children }: { readonly fill: string; readonly children: ReactNode }) {
  return (
    <span className="flex items-center gap-1.5">
      <span aria-hidden style={{ background: fill }} className="size-3 rounded-tick opacity-25" />
      <span>{children}</span>
    </span>
  )
}

interface ChannelPeaksTogglesProps extends Pick<ChannelPeaksCardProps, 'sample' | 'clientLabel'> {
  readonly visible: ReadonlySet<string>
  readonly drawable: ReadonlySet<string>
  readonly onToggle: (key: string) => void
}

function ChannelPeaksToggles(props: ChannelPeaksTogglesProps) {
  // The hint is there once, and the switch of the last line refers to it by id. A slot is the
  // place among all channels, inactive ones included, so a colour doesn't depend on which lines
  // are on.
  return (
    <div className="flex flex-wrap gap-3">
      <span id={LAST_LINE_HINT_ID} className="sr-only">
        {PEAKS_LAST_LINE_HINT}
      </span>
      {props.sample.channels.map((channel, slot) => (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out as a row.
        <div
          key={channel.id}
          role="group"
          aria-label={channel.label}
          data-channel={channel.id}
          className="rounded-card border border-border bg-subtle p-2"
        >
          <div className="type-strong">{channel.label}</div>
          <div id={`channel-source-${channel.id}`} className="mb-2 text-secondary type-caption">
            {channel.active ? sourceLabelOf(channel.id) : PEAKS_NOT_ACTIVE}
          </div>
          <div className="flex gap-1">
            {KINDS.map((kind) => (
              <LineToggle key={kind} {...props} {...{ channel, slot, kind }} />
            ))}
          </div>
        </div>
      ))}
    </div>
  )
}

function sourceLabelOf(channelId: string): string {
  // An id without a label shows as it is: "email" gives "From the email tool", "radio" gives
  // "radio". hasOwn keeps an id such as "constructor" from finding something inherited.
  return (Object.hasOwn(CHANNEL_SOURCE_LABEL, channelId) && CHANNEL_SOURCE_LABEL[channelId]) || channelId
}

interface LineToggleProps extends ChannelPeaksTogglesProps {
  readonly channel: ChannelPeaksSample['channels'][number]
  readonly slot: number
  readonly kind: ChannelLineKind
}

/** What can't be pressed says why, and keeps its place. */
function LineToggle({ channel, slot, kind, clientLabel, visible, drawable, onToggle }: LineToggleProps) {
  const { id, label, active } = channel
  const key = lineKey(id, kind)
  const isOn = active && visible.has(key)
  const isLast = isOn && visible.size === 1
  const hasNoSeries = active && !drawable.has(key)
  const noSeriesId = `channel-peaks-no-series-${id}-${kind}`
  const activeReason = hasNoSeries ? noSeriesId : isLast ? LAST_LINE_HINT_ID : undefined
  const activeTip = hasNoSeries ? noSeriesReason(kind, label) : isLast ? PEAKS_LAST_LINE_HINT : undefined
  const tip = active ? activeTip : notActiveTip(clientLabel)
  // aria-disabled leaves the button focusable, unlike disabled, so its reason can still be
  // reached. Presses then have to be stopped in code: the click handler drops those of inactive
  // channels, and toggle drops those without a series or on the last line.
  return (
    <button
      type="button"
      data-line={key}
      aria-pressed={isOn}
      aria-disabled={!active || isLast || hasNoSeries || undefined}
      aria-describedby={active ? activeReason : `channel-source-${id}`}
      data-tip={tip}
      onClick={() => active && onToggle(key)}
      className={cx(
        'flex min-h-7 items-center gap-1.5 rounded-control border border-transparent px-2 text-secondary type-caption any-pointer-coarse:min-h-11',
        isOn && 'border-border bg-surface text-primary',
        !active && 'cursor-not-allowed opacity-50',
      )}
    >
      <span
        aria-hidden
        data-swatch={kind === 'spend' ? 'dashed' : 'solid'}
        className={cx('w-4 border-t-2', kind === 'spend' && 'border-dashed', !isOn && 'opacity-30')}
        style={{ borderColor: chartSeriesFill(slot).fill }}
      />
      {KIND_LABEL[kind]}
      {hasNoSeries && (
        <span id={noSeriesId} className="sr-only">
          {noSeriesReason(kind, label)}
        </span>
      )}
    </button>
  )
}
