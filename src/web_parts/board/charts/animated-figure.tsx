import NumberFlow, { useIsSupported } from '@number-flow/react'
import { usePrefersReducedMotion } from '../../../renderer/shared/web/use-prefers-reduced-motion'
import type { FigureQuantity } from '../contract/figure-format'
import { FIGURE_LOCALE, figureFormatSpec, formatMetricValue } from '../contract/figure-format'

/** A figure whose digits roll when it changes. Screen readers get the settled figure alone. */
export function AnimatedFigure({
  value,
  format,
  currency,
  fractionDigits,
  className,
}: FigureQuantity & { readonly className?: string }) {
  const isSupported = useIsSupported()
  const prefersReducedMotion = usePrefersReducedMotion()
  const text = formatMetricValue(value, format, currency, fractionDigits)
  if (!isSupported) return <span className={className}>{text}</span>
  const spec = figureFormatSpec(format, currency, fractionDigits)
  return (
    <span className={className}>
      <NumberFlow
        value={value}
        locales={FIGURE_LOCALE}
        // The display takes every style but scientific notation, which no figure uses.
        format={spec.format as React.ComponentProps<typeof NumberFlow>['format']}
        suffix={spec.suffix}
        animated={!prefersReducedMotion}
        respectMotionPreference
        aria-hidden="true" // Without a value it would hide nothing on a custom element.
        // Without the room above and below, in which digits fade, it is as high as text.
        className="my-[calc(var(--number-flow-mask-height,0.25em)/-2)] select-none copied:hidden"
      />
      <span className="sr-only copied:not-sr-only">{text}</span>
    </span>
  )
}
