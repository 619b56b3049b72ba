/*
 * Draws a small coloured dot for a severity, with the same wording as its accessible name and its
 * tip, since colour alone would tell a screen reader nothing.
 */
import { cx } from '../../../renderer/shared/cx'

export type SeverityTone = 'critical' | 'watch' | 'insight'

const TONE_CLASSES: Readonly<Record<SeverityTone, string>> = {
  critical: 'bg-destructive',
  watch: 'bg-warning',
  insight: 'bg-info',
}

function severityPresentation(severity?: string): { readonly tone: SeverityTone; readonly label: string } {
  // "error" counts as critical. Whatever is neither this nor "warning", a missing severity
  // included, becomes "Normal".
  if (severity === 'critical' || severity === 'error') return { tone: 'critical', label: 'Critical' }
  return severity === 'warning' ? { tone: 'watch', label: 'Warning' } : { tone: 'insight', label: 'Normal' }
}

export function SeverityDot({ severity }: { readonly severity?: string | undefined }) {
  const { tone, label } = severityPresentation(severity)
  const name = `${label} severity`
  return (
    <span
      role="img"
      aria-label={name}
      data-tip={name}
      className={cx('mt-1.5 size-2 shrink-0 rounded-full', TONE_CLASSES[tone])}
    />
  )
}
