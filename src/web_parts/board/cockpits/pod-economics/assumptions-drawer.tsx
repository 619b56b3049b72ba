/*
 * Lets somebody try other assumptions in a drawer beside or under the page, without blocking the
 * page. The parent owns the numbers; the drawer keeps only the raw texts, and readAssumption
 * decides whether a text becomes a number that goes up through onChange. A refused text stays in
 * its field with the reason, while the figures go on using the last accepted value. Each field
 * reads its text again on render and compares it with the parent's value to choose which of the
 * two to show.
 */
import { useId, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { useMediaQuery } from '../../../../renderer/shared/web/use-media-query'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationTextInput } from '../../../kit/controls/foundation-fields'
import { Drawer, DrawerBody, DrawerFooter, DrawerHeader } from '../../../kit/overlays/drawer'
import { numericStringValue } from '../../contract/numeric-string-value'
import { groupThousands } from '../../leadership/screen/cells/typed-drafts'
import { useAmountFocus } from '../../leadership/screen/cells/use-amount-focus'
import { formatPlain } from '../../leadership/view/figure-texts'
import { POD_ECONOMICS_SECTIONS_COPY } from './pod-economics-copy'
import { type AssumptionKey, MAX_TARGET_PCT } from './pod-economics-model'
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

/** The drawer stands beside the page, whose own margin is a part of its room. A narrow window has it under the page. */
export const ASSUMPTIONS_ROOM_CLASS = 'xl:mr-99 max-xl:mb-80'
/**
 * Has to turn at the same width as the xl variants in ASSUMPTIONS_ROOM_CLASS. If they differ, the
 * page makes room on one side while the drawer stands on the other.
 */
const NARROW_WINDOW = '(width < 80rem)'

export function AssumptionsDrawer({ open, onClose, sheet, onChange, ...props }: AssumptionsDrawerProps) {
  const { assumptions, agentRateNote } = props
  const [typed, setTyped] = useState<Typed>({})
  const isUnderPage = useMediaQuery(NARROW_WINDOW)
  function change(key: AssumptionKey, text: string) {
    // Kept even when the text is refused below, so that a half-typed amount isn't taken away from
    // the person typing.
    setTyped({ ...typed, [key]: text })
    const read = readAssumption(key, text)
    // Only an accepted number goes up, along with the other assumptions unchanged. Typing "abc"
    // over 150 leaves 150 in the parent.
    if ('value' in read) onChange({ ...assumptions, [key]: read.value })
  }
  function reset() {
    // The texts must go as well as the numbers: a refused text is shown whatever the value is, and
    // would outlast the reset.
    setTyped({})
    onChange(sheet)
  }
  return (
    <Drawer open={open} onClose={onClose} modal={false} size="answer" side={isUnderPage ? 'bottom' : 'right'}>
      <DrawerHeader title={COPY.assumptions} />
      <DrawerBody>
        <div className={cx(isUnderPage && 'grid grid-cols-3 gap-x-8')}>
          {FIELDS.map((field) => (
            <AssumptionField
              key={field.name}
              {...field}
              value={assumptions[field.name]}
              typed={typed[field.name]}
              note={field.name === 'agentRate' ? agentRateNote : undefined}
              onType={(text) => change(field.name, text)}
            />
          ))}
        </div>
        <h3 className={cx('mb-1 type-heading', isUnderPage ? 'mt-1' : 'mt-6')}>{COPY.sources}</h3>
        <p className="text-secondary">{COPY.sourcesText}</p>
      </DrawerBody>
      <DrawerFooter>
        <FoundationButton onClick={reset}>{COPY.reset}</FoundationButton>
      </DrawerFooter>
    </Drawer>
  )
}

/**
 * A missing key means that the field is untouched since mount or reset; an empty string means that
 * it was emptied, which is refused.
 */
type Typed = Partial<Record<AssumptionKey, string>>

/** An empty text is no amount. */
function readAssumption(key: AssumptionKey, text: string): { readonly value: number } | { readonly refusal: string } {
  // Takes off a leading dollar sign or a trailing percent sign, then a trailing point: "$ 1,200."
  // becomes "1,200", and "12.%" becomes "12". The percent sign goes first, as it would hide the
  // point from the last step.
  const digits = text
    .trim()
    .replace(/^\$\s*|\s*%$/g, '')
    .replace(/\.$/, '')
  // Puts a zero before a leading point, so ".5" is read as "0.5".
  const value = numericStringValue(digits.replace(/^\./, '0.'))
  // Zero is a valid amount; negative numbers are refused with the same text as something that is
  // no number.
  if (value === null || value < 0) return { refusal: COPY.notAnAmount }
  // The cap holds for the margin alone, and the maximum itself is still accepted.
  return key === 'targetMarginPct' && value > MAX_TARGET_PCT
    ? { refusal: COPY.targetTooHigh(MAX_TARGET_PCT) }
    : { value }
}

interface AssumptionFieldProps {
  readonly name: AssumptionKey
  readonly label: string
  readonly unit: string
  /** Null while the sheet has none. */
  readonly value: number | null
  readonly typed: string | undefined
  readonly note: string | undefined
  readonly onType: (text: string) => void
}

function AssumptionField({ name, label, unit, value, typed, note, onType }: AssumptionFieldProps) {
  const id = useId()
  // An untouched field takes the parent's value as read, null included, so a sheet without the
  // figure shows an empty field and no refusal.
  const read = typed === undefined ? { value } : readAssumption(name, typed)
  const refusal = 'refusal' in read ? read.refusal : null
  // What was typed stays as it was typed, until the sheet brings another value for it.
  const isTyped = refusal !== null || ('value' in read && read.value === value)
  // Typed "12." reads as 12 and equals the value, so the point stays while somebody goes on to
  // "12.5". Should the value become 15 from outside, the two differ and the field shows 15. A
  // refused text is kept in either case.
  const text = (isTyped ? typed : undefined) ?? (value === null ? '' : withoutCommas(formatPlain(value)))
  const { isFocused, onPointerDown, onFocus, onBlur } = useAmountFocus(text)
  return (
    <div className="mb-1">
      <div className="flex items-center gap-3">
        <label htmlFor={id} className="grow">
          {label}
        </label>
        <span aria-hidden className="whitespace-nowrap text-muted type-caption">
          {unit}
        </span>
        <FoundationTextInput
          id={id}
          type="text"
          name={name}
          inputMode="decimal"
          autoComplete="off"
          value={isFocused || refusal !== null ? text : groupThousands(text)}
          onPointerDown={onPointerDown}
          onFocus={onFocus}
          onBlur={(event) => {
            onBlur(event)
            // Leaving the field stores "1,200" as "1200", so the text kept for editing has no
            // commas and the display groups it afresh. A refused text is left as it is, beside its
            // reason.
            if (refusal === null && text.includes(',')) onType(withoutCommas(text))
          }}
          onChange={(event) => onType(event.currentTarget.value)}
          aria-invalid={refusal !== null}
          aria-describedby={`${id}-hint`}
          field={{ size: 'h-9 w-32', className: 'text-right tabular-nums' }}
        />
      </div>
      {/* It keeps its room, so that no field moves while somebody types. */}
      <p
        id={`${id}-hint`}
        role="status"
        className={cx('mt-1 min-h-9 type-caption', refusal === null ? 'text-muted' : 'text-destructive')}
      >
        {refusal ?? note}
        {refusal !== null && value !== null && ` The figures still use ${formatPlain(value)}.`}
      </p>
    </div>
  )
}

const withoutCommas = (text: string) => text.replaceAll(',', '')
