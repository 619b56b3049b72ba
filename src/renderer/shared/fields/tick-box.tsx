import type { ComponentProps, ReactNode } from 'react'
import { heldBack } from '../controls/held-back'
import { cx } from '../cx'

type TickProps = Omit<ComponentProps<'input'>, 'type' | 'checked' | 'onChange'> & {
  /** The clickable label. Without it, pass an `aria-label`. */
  children?: ReactNode
  /** Why it can't be changed now. */
  disabledReason?: string | null
}

const MARK_CLASS =
  'peer touch-target col-start-1 row-start-1 size-4 appearance-none border-2 border-edge bg-surface transition-colors duration-80 usable:hover:not-checked:border-primary checked:border-dark checked:bg-dark unusable:cursor-not-allowed unusable:opacity-60'

/** A checkbox. `mixed` is for a partly selected group. */
export function TickBox({
  checked,
  onChange,
  children,
  disabledReason,
  ...rest
}: TickProps & { checked: boolean | 'mixed'; onChange: (checked: boolean) => void }) {
  const isMixed = checked === 'mixed'
  return (
    <Labelled label={children}>
      <input
        {...rest}
        type="checkbox"
        // `indeterminate` has no attribute, and the browser resets it on every click.
        ref={(box) => {
          if (!box) return
          box.indeterminate = isMixed
          // React leaves the attribute `checked` as it was at first, and a copy has nothing else.
          box.defaultChecked = checked === true
        }}
        checked={checked === true}
        // React fires a change even when the click was prevented.
        onChange={(event) => !disabledReason && onChange(event.target.checked)}
        className={cx(
          MARK_CLASS,
          'rounded-tick indeterminate:border-dark indeterminate:bg-dark copied:appearance-auto',
        )}
        {...heldBack(disabledReason)}
      />
      <svg
        aria-hidden="true"
        viewBox="0 0 12 12"
        className="pointer-events-none relative col-start-1 row-start-1 size-3 place-self-center fill-none stroke-2 stroke-on-dark transition-[stroke-dashoffset] duration-0 [stroke-dasharray:14] [stroke-dashoffset:14] [stroke-linecap:round] [stroke-linejoin:round] peer-checked:[stroke-dashoffset:0] peer-indeterminate:[stroke-dashoffset:0] motion-safe:peer-checked:duration-160 copied:hidden"
      >
        <path d={isMixed ? 'M2.5 6h7' : 'm2.5 6.5 2.5 2.5 4.5-5.5'} />
      </svg>
    </Labelled>
  )
}

/** One of several with the same `name`: the arrow keys move between them. */
export function RadioButton({
  onChange,
  children,
  disabledReason,
  ...rest
}: TickProps & { checked: boolean; onChange: () => void }) {
  return (
    <Labelled label={children}>
      <input
        {...rest}
        type="radio"
        onChange={() => !disabledReason && onChange()}
        className={cx(MARK_CLASS, 'rounded-full')}
        {...heldBack(disabledReason)}
      />
      <span
        aria-hidden
        className="pointer-events-none relative col-start-1 row-start-1 size-1.5 place-self-center rounded-full peer-checked:bg-on-dark"
      />
    </Labelled>
  )
}

function Labelled({ label, children }: { label: ReactNode; children: ReactNode }) {
  const mark = <span className="inline-grid shrink-0">{children}</span>
  if (!label) return mark
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the input is among the children.
    <label className="inline-flex items-start gap-2 has-unusable:cursor-not-allowed has-unusable:text-secondary">
      <span className="flex h-[1lh] items-center">{mark}</span>
      {label}
    </label>
  )
}
