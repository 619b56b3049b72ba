import { useId, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationTextInput } from '../../../kit/controls/foundation-fields'
import { Drawer, DrawerBody, DrawerFooter, DrawerHeader } from '../../../kit/overlays/drawer'
import { numericStringValue } from '../../contract/numeric-string-value'
import { formatPlain } from '../../leadership/view/figure-texts'
import { POD_ECONOMICS_SECTIONS_COPY } from './pod-economics-copy'
import type { AssumptionKey } from './pod-economics-model'
import type { PodEconomicsAssumptions } from './pod-economics-view'

const COPY = POD_ECONOMICS_SECTIONS_COPY
const FIELDS = [
  { name: 'agentRate', label: 'Agent rate', unit: '$ / concept' },
  { name: 'softwarePerMonth', label: 'Software and tools', unit: '$ / mo' },
  { name: 'targetMarginPct', label: 'Target operating margin', unit: '%' },
] as const satisfies readonly { readonly name: AssumptionKey; readonly label: string; readonly unit: string }[]

interface AssumptionsDrawerProps {
  readonly open: boolean
  readonly onClose: () => void
  readonly assumptions: PodEconomicsAssumptions
  /** As the sheet states them. */
  readonly sheet: PodEconomicsAssumptions
  readonly onChange: (assumptions: PodEconomicsAssumptions) => void
  readonly agentRateNote: string
}

export function AssumptionsDrawer({ open, onClose, sheet, onChange, ...props }: AssumptionsDrawerProps) {
  const { assumptions, agentRateNote } = props
  const [typed, setTyped] = useState<Typed>({})
  function change(key: AssumptionKey, text: string) {
    setTyped({ ...typed, [key]: text })
    onChange(withAssumption(assumptions, key, text))
  }
  function reset() {
    setTyped({})
    onChange(sheet)
  }
  return (
    <Drawer open={open} onClose={onClose} modal={false} size="task">
      <DrawerHeader title={COPY.assumptions} />
      <DrawerBody>
        {FIELDS.map((field) => (
          <AssumptionField
            key={field.name}
            {...field}
            value={assumptions[field.name]}
            text={shownText(assumptions[field.name], typed[field.name])}
            note={field.name === 'agentRate' ? agentRateNote : undefined}
            onChange={(text) => change(field.name, text)}
          />
        ))}
        <h3 className="mt-6 mb-1 type-heading">{COPY.sources}</h3>
        <p className="text-secondary">{COPY.sourcesText}</p>
      </DrawerBody>
      <DrawerFooter>
        <FoundationButton onClick={reset}>{COPY.reset}</FoundationButton>
      </DrawerFooter>
    </Drawer>
  )
}

type Typed = Partial<Record<AssumptionKey, string>>

/** Nothing when the text is no amount, as an empty one isn't. */
function amountOf(text: string): number | null {
  const digits = text
    .trim()
    .replace(/^\$\s*|\s*%$/g, '')
    .replace(/\.$/, '')
  const value = numericStringValue(digits.replace(/^\./, '0.'))
  return value !== null && value >= 0 ? value : null
}

/** A text that is no amount leaves the assumption as it was. */
function withAssumption(
  assumptions: PodEconomicsAssumptions,
  key: AssumptionKey,
  text: string,
): PodEconomicsAssumptions {
  const value = amountOf(text)
  return value === null ? assumptions : { ...assumptions, [key]: value }
}

/** What was typed stays as it was typed, until the sheet brings another value for it. */
function shownText(value: number, typed: string | undefined): string {
  const typedValue = typed === undefined ? value : amountOf(typed)
  return typed !== undefined && (typedValue === null || typedValue === value) ? typed : formatPlain(value)
}

interface AssumptionFieldProps {
  readonly name: string
  readonly label: string
  readonly unit: string
  readonly value: number
  readonly text: string
  readonly note: string | undefined
  readonly onChange: (text: string) => void
}

function AssumptionField({ name, label, unit, value, text, note, onChange }: AssumptionFieldProps) {
  const id = useId()
  const isAmount = amountOf(text) !== null
  return (
    <div className="mb-3">
      <div className="flex items-center gap-3">
        <label htmlFor={id} className="grow">
          {label}
        </label>
        <span aria-hidden className="text-muted type-caption">
          {unit}
        </span>
        <FoundationTextInput
          id={id}
          type="text"
          name={name}
          inputMode="decimal"
          autoComplete="off"
          value={text}
          onChange={(event) => onChange(event.currentTarget.value)}
          aria-invalid={!isAmount}
          aria-describedby={`${id}-hint`}
          field={{ size: 'h-9 w-32', className: 'text-right tabular-nums' }}
        />
      </div>
      {/* It keeps its room, so that no field moves while somebody types. */}
      <p
        id={`${id}-hint`}
        role="status"
        className={cx('mt-1 min-h-4.5 type-caption', isAmount ? 'text-muted' : 'text-destructive')}
      >
        {isAmount ? note : `Type an amount of 0 or more. The figures still use ${formatPlain(value)}.`}
      </p>
    </div>
  )
}
