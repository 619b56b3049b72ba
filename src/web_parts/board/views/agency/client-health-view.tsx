/*
 * Shows the health of one client as a card: score, confidence, three dimensions, risks and chances
 * to expand. The payload arrives untyped, and `extractAgencyClientHealth` turns it into a reading
 * or into null. A reading goes to the card, which then needs no checks of its own beyond absent
 * values; null sends the untouched props to `UnreadPayloadView`. Missing essentials reject the
 * whole payload, while flaws in the details cost only that detail.
 */
import { type ReactNode, useMemo } from 'react'
import { ChatCard } from '../../charts/card/chat-card'
import { isRecord } from '../../contract/bound-answer'
import { numberOrNull, recordsOf, textOrNull } from '../../contract/payload-readers'
import { UnreadPayloadView } from '../rows/generic-data-view'
import type { SourceViewProps } from '../source-view-props'

/**
 * The order here is the order on the card. `Dimension` comes from these keys, so a new one must
 * also be filled in by `extractAgencyClientHealth` to satisfy the types.
 */
const DIMENSION_LABELS = [
  { key: 'roadmap', label: 'Roadmap' },
  { key: 'communication', label: 'Communication' },
  { key: 'commercial', label: 'Commercial' },
] as const
type Dimension = (typeof DIMENSION_LABELS)[number]['key']

/**
 * The keys are also the list of accepted levels: `toConfidence` checks against them, and a payload
 * with any other level isn't drawn as a card.
 */
const CONFIDENCE_TONE = { high: 'tone-gray', medium: 'tone-gray', low: 'tone-amber' } as const
type Confidence = keyof typeof CONFIDENCE_TONE

export type ClientHealthFinding = {
  readonly id: string
  readonly title: string
  readonly recommendedAction: string | null
}
export type AgencyClientHealthReading = {
  readonly client: { readonly id: string; readonly name: string }
  readonly health: {
    /** Out of 100. */
    readonly score: number
    readonly confidence: Confidence
    /**
     * Null stands for a dimension without a usable number, which is not the same as a score of 0.
     */
    readonly dimensions: Readonly<Record<Dimension, number | null>>
  }
  readonly risks: readonly ClientHealthFinding[]
  readonly expansion: readonly ClientHealthFinding[]
}

/** "agency.client_health" */
export function AgencyClientHealthSource(props: SourceViewProps) {
  // The payload is read again only when `data` itself changes, not when the title does.
  const health = useMemo(() => extractAgencyClientHealth(props.data), [props.data])
  return health ? <AgencyClientHealthView title={props.title} data={health} /> : <UnreadPayloadView {...props} />
}

/**
 * The client's id and name, the confidence and the score are required. Without `dimensions` all
 * three become null, and findings that can't be read are left out, so a card can still appear with
 * little in it.
 */
function extractAgencyClientHealth(data: unknown): AgencyClientHealthReading | null {
  if (!isRecord(data) || !isRecord(data.client) || !isRecord(data.health)) return null
  const { id, name } = data.client
  const confidence = toConfidence(data.health.confidence)
  const score = numberOrNull(data.health.score)
  // The score is compared with null because 0 is a valid score and must not reject the payload.
  if (typeof id !== 'string' || typeof name !== 'string' || !confidence || score === null) return null
  const dimensions = isRecord(data.health.dimensions) ? data.health.dimensions : {}
  // Scores are rounded to whole numbers, so 71.5 is shown as 72. In the lists, `?? []` makes
  // `flatMap` drop a finding that came back as null.
  return {
    client: { id, name },
    health: {
      score: Math.round(score),
      confidence,
      dimensions: {
        roadmap: toDimension(dimensions.roadmap),
        communication: toDimension(dimensions.communication),
        commercial: toDimension(dimensions.commercial),
      },
    },
    risks: recordsOf(data.risks).flatMap((risk) => toFinding(risk) ?? []),
    expansion: recordsOf(data.expansion).flatMap((chance) => toFinding(chance) ?? []),
  }
}

function toConfidence(value: unknown): Confidence | null {
  // `Object.hasOwn` keeps out inherited names: with `in`, the text "toString" would pass as a
  // level.
  return typeof value === 'string' && Object.hasOwn(CONFIDENCE_TONE, value) ? (value as Confidence) : null // Just checked.
}

/**
 * Null has to be kept apart before rounding, since `Math.round(null)` is 0 and would show a
 * missing score as the worst one.
 */
function toDimension(value: unknown): number | null {
  const score = numberOrNull(value)
  return score === null ? null : Math.round(score)
}

/**
 * A finding needs an id and a title. The action is optional, and its line is left out when there
 * is none.
 */
function toFinding(value: unknown): ClientHealthFinding | null {
  if (!isRecord(value) || typeof value.id !== 'string' || typeof value.title !== 'string') return null
  return { id: value.id, title: value.title, recommendedAction: textOrNull(value.recommendedAction) }
}

type AgencyClientHealthViewProps = { readonly title: string; readonly data: AgencyClientHealthReading }

/** How things stand with one client, and what to do next. */
function AgencyClientHealthView({ title, data }: AgencyClientHealthViewProps) {
  const { client, health, risks, expansion } = data
  // `??` replaces only a missing score, so 0 gives "Roadmap: 0" and null gives "Roadmap: no data".
  const dimensions = DIMENSION_LABELS.map(({ key, label }) => `${label}: ${health.dimensions[key] ?? 'no data'}`)
  return (
    <ChatCard>
      <div className="p-4">
        <p className="wrap-anywhere mb-2 text-muted type-heading">
          {title} — {client.name}
        </p>
        <p className="flex flex-wrap items-center gap-x-3 gap-y-1">
          <span className="tabular-nums type-display">{health.score} / 100</span>
          <span className={`${CONFIDENCE_TONE[health.confidence]} rounded-full px-2 py-0.5 type-caption`}>
            {health.confidence} confidence
          </span>
        </p>
        <p className="mt-1 text-secondary tabular-nums type-caption">{dimensions.join(' · ')}</p>
        <SectionHeading>Churn risks</SectionHeading>
        <Findings findings={risks} emptyText="No active risks" />
        <SectionHeading>Expansion opportunities</SectionHeading>
        <Findings findings={expansion} emptyText="No expansion opportunities" />
      </div>
    </ChatCard>
  )
}

function SectionHeading({ children }: { readonly children: ReactNode }) {
  return <p className="mt-4 mb-1 type-strong">{children}</p>
}

type FindingsProps = { readonly findings: readonly ClientHealthFinding[]; readonly emptyText: string }

function Findings({ findings, emptyText }: FindingsProps) {
  if (findings.length === 0) return <p className="text-muted">{emptyText}</p>
  // The place is part of the key because nothing here ensures that ids are unique, and React needs
  // distinct keys among siblings.
  const drawFinding = (finding: ClientHealthFinding, place: number) => (
    <FindingRow key={`${finding.id} ${place}`} finding={finding} />
  )
  return <ul className="grid gap-2">{findings.map(drawFinding)}</ul>
}

function FindingRow({ finding: { title, recommendedAction } }: { readonly finding: ClientHealthFinding }) {
  return (
    <li className="wrap-anywhere">
      {title}
      {recommendedAction && <p className="text-secondary type-caption">Next: {recommendedAction}</p>}
    </li>
  )
}
