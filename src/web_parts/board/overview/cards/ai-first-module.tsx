/*
 * Draws the AI-first score as a module: a percentage, a gauge and one row for each step that
 * counts towards it. The state decides first between the score and a short text that it can't be
 * worked out. Each step's row is then a link when it has somewhere to lead, and otherwise a button
 * that does nothing but explain itself in a tooltip.
 */
import { BookOpen, Bot, Building2, CalendarClock, type LucideIcon, Plug, Users } from 'lucide-react'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { foundationSectionCardClassName } from '../../../kit/controls/foundation-surfaces'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { Link } from '../../../runtime/navigation/link'
import { SegmentedGauge } from '../../charts/segmented-gauge'
import type { AiFirstState, ScoreView } from '../fixed-cards-draw'
import { CARD_LINK_ROW, CardLink, Chevron } from '../frame/card-parts'

const AI_FIRST_COPY = {
  title: 'AI-first',
  // The header shows a score of 72 as "72%", and a screen reader hears this sentence in its place.
  spoken: (score: number) => `AI-first score, ${score} out of 100`,
  companyView: 'Company view',
  unavailable: 'The AI-first score can’t be worked out right now.',
}

/**
 * Keyed by step id. A step without an entry is still drawn, with no icon passed for it.
 */
const STEP_ICONS: Readonly<Record<string, LucideIcon>> = {
  company: Building2,
  knowledge: BookOpen,
  connectors: Plug,
  agents: Bot,
  team: Users,
  recurring_tasks: CalendarClock,
}

export function DashboardAiFirstModule({ state }: { readonly state: AiFirstState }) {
  return state.status === 'ready' ? <ScoreModule view={state.view} /> : <ScoreUnavailable />
}

/**
 * `score` is the number in the header and `fillPercent` fills the gauge. They arrive as two
 * values, so the gauge doesn't have to match the printed number exactly.
 */
function ScoreModule({ view: { score, fillPercent, companyViewHref, rows } }: { readonly view: ScoreView }) {
  return (
    <section className={`${foundationSectionCardClassName} divide-y divide-divider`}>
      <header className="flex items-baseline gap-3 px-4 py-3">
        <h2 className="type-heading">{AI_FIRST_COPY.title}</h2>
        <span role="img" aria-label={AI_FIRST_COPY.spoken(score)} className="tabular-nums type-page">
          {score}%
        </span>
        <span className="ms-auto">
          <CardLink href={companyViewHref} arrow>
            {AI_FIRST_COPY.companyView}
          </CardLink>
        </span>
      </header>
      <div className="px-4 py-4">
        <SegmentedGauge value={fillPercent} blocks={20} size="module" />
      </div>
      {rows.map((step) => (
        <StepRow key={step.id} step={step} />
      ))}
    </section>
  )
}

function StepRow({ step: { id, label, count, href, comingSoon } }: { readonly step: ScoreView['rows'][number] }) {
  // `Object.hasOwn` keeps an id such as "constructor" from finding what a plain object inherits,
  // which is no icon.
  const icon = Object.hasOwn(STEP_ICONS, id) ? STEP_ICONS[id] : undefined
  const content = (
    <>
      <StripIcon icon={icon} size={16} className="shrink-0 text-secondary" />
      <span data-tip-cut className="min-w-0 flex-1 truncate">
        {label}
      </span>
      <span className="text-secondary tabular-nums">{count}</span>
      <Chevron />
    </>
  )
  // `null` alone means that the step has no page.
  if (href !== null) {
    return (
      <Link href={href} className={CARD_LINK_ROW}>
        {content}
      </Link>
    )
  }
  // `aria-disabled` and not `disabled`, so that the button can still take focus and show its
  // tooltip. It has no click handler, so pressing it does nothing.
  return (
    <Tooltip label={comingSoon ?? ''}>
      <button type="button" aria-disabled className={`${CARD_LINK_ROW} cursor-not-allowed text-secondary`}>
        {content}
      </button>
    </Tooltip>
  )
}

/**
 * Keeps the card and its title, so the module's place on the page doesn't go empty.
 */
function ScoreUnavailable() {
  return (
    <section className={`${foundationSectionCardClassName} divide-y divide-divider`}>
      <h2 className="px-4 py-3 type-heading">{AI_FIRST_COPY.title}</h2>
      <p className="px-4 py-3 text-secondary">{AI_FIRST_COPY.unavailable}</p>
    </section>
  )
}
