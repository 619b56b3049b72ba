/*
 * Draws a brand's churn risk as a coloured number with a tooltip, going from score to level to
 * tone, and a dash without a colour where no score is known.
 */
import { TONE_CLASS } from '../../../../renderer/shared/controls/tone-class'
import { cx } from '../../../../renderer/shared/cx'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { BLANK_CELL } from './pod-economics-sheet-copy'

const RISK_TAG_TONE = { high: 'red', some: 'amber', low: 'green' } as const

/** How likely a brand is to leave, from 1 to 5. */
export function RiskChip({ risk }: { readonly risk: number | null }) {
  if (risk === null) return <span className="text-muted">{BLANK_CELL}</span>
  const tone = RISK_TAG_TONE[churnRiskTone(risk)]
  return (
    <Tooltip label={`Churn risk ${risk} of 5`} tapToOpen>
      <span
        data-tone={tone}
        className={cx('inline-flex min-w-5 justify-center rounded-tick px-1 type-caption', TONE_CLASS[tone])}
      >
        {risk}
      </span>
    </Tooltip>
  )
}

function churnRiskTone(risk: number): keyof typeof RISK_TAG_TONE {
  // The score isn't rounded first: 3.5 falls short of 4 and stays amber, 2.9 is green.
  if (risk >= 4) return 'high'
  return risk >= 3 ? 'some' : 'low'
}
