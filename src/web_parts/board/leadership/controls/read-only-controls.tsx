import { ChevronDown, X } from 'lucide-react'
import { type ReactElement, type ReactNode, type SyntheticEvent, useState } from 'react'
import { buttonClass } from '../../../../renderer/shared/controls/button-class'
import { heldBack } from '../../../../renderer/shared/controls/held-back'
import { cx } from '../../../../renderer/shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../../../renderer/shared/fields/field-class'
import { Tooltip } from '../../../kit/overlays/tooltip'

/** The controls of a board that can't be changed. Each shows its value, and says why it can't. */

export const CO_STRATEGIST_BUTTON = '+ Co'
export const REMOVE_ROW_LABEL = 'Remove'

/** Reads as text first, as the values that can be changed do. */
const READ_FIRST_CLASS =
  'min-h-7 rounded-control border border-transparent bg-transparent px-1.5 py-0.5 type-body text-primary any-pointer-coarse:min-h-11'
const FIELD_CLASS = cx(UNPADDED_FIELD_CLASS, 'min-h-8 px-2 py-0.5')
/** Keeps its place, so that nothing moves under the pointer. */
const ROW_TOOL_CLASS = 'invisible group-hover/row:visible any-pointer-coarse:visible'

/** Keeps a control from acting, and lets the keyboard reach the reason. */
export function inertProps(reason: string) {
  return { ...heldBack(reason), 'data-tip-tap': '' }
}

/** Switches a control off. The pointer reaches the tooltip around it. */
export function disabledProps(reason: string) {
  return { disabled: true, 'aria-description': reason, style: { pointerEvents: 'none' } } as const
}

type EditTipProps = {
  readonly tip: string
  readonly fill?: boolean
  /** What the control shows. The tooltip says it too where the control cuts it off. */
  readonly value?: string
  readonly children: ReactElement
}

/** Says why the control in it can't be changed, on hover, on focus and on a tap. */
export function EditTip({ tip, fill = false, value, children }: EditTipProps) {
  const [isCut, setCut] = useState(false)
  function measure({ currentTarget }: SyntheticEvent) {
    const texts = [...currentTarget.querySelectorAll('input, .truncate')]
    setCut(texts.some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth))
  }
  return (
    <Tooltip label={isCut && value ? `${value}\n${tip}` : tip} tapToOpen describesTrigger={false}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: nothing acts here, the text is only measured. */}
      <span
        onPointerEnter={measure}
        onFocus={measure}
        className={cx('inline-flex min-w-0 cursor-not-allowed', fill && 'flex-1 *:min-w-0 *:flex-1')}
      >
        {children}
      </span>
    </Tooltip>
  )
}

type DisabledValueProps = {
  readonly value: string
  readonly label: string
  readonly readFirst?: boolean
  /** As wide as its cell. */
  readonly fill?: boolean
  /** Lets the keyboard reach the reason. */
  readonly focusable?: boolean
  readonly className?: string | undefined
  readonly tip: string
}

type DisabledInputProps = DisabledValueProps & { readonly numeric?: boolean }

export function DisabledInput(props: DisabledInputProps) {
  const { value, label, numeric, readFirst, fill = false, focusable = false, className, tip } = props
  return (
    <>
      <EditTip fill={fill} tip={tip} value={value}>
        <input
          type="text"
          readOnly
          value={value}
          aria-label={label}
          {...(focusable ? inertProps(tip) : disabledProps(tip))}
          className={cx(
            readFirst ? READ_FIRST_CLASS : FIELD_CLASS,
            // The first keeps it out of the copied text, the second out of the formatted copy.
            'cursor-not-allowed text-ellipsis copied:invisible copied:select-none',
            numeric && 'text-right tabular-nums',
            fill ? 'w-full' : !className && 'field-sizing-content max-w-full',
            className,
          )}
        />
      </EditTip>
      <CopiedValue>{value}</CopiedValue>
    </>
  )
}

/** Stands in a copied table for a control whose value wouldn't be in it. */
export function CopiedValue({ children }: { readonly children: string }) {
  return <span className="hidden whitespace-nowrap copied:inline">{children}</span>
}

/** Stands in for a drop-down, and opens nothing. */
export function DisabledSelect(props: DisabledValueProps) {
  const { value, label, readFirst = false, fill = false, focusable = false, className, tip } = props
  return (
    <EditTip fill={fill} tip={tip} value={value}>
      <button
        type="button"
        aria-label={`${label}: ${value}`}
        {...(focusable ? inertProps(tip) : disabledProps(tip))}
        className={cx(
          readFirst ? READ_FIRST_CLASS : FIELD_CLASS,
          'inline-flex min-w-0 cursor-not-allowed items-center justify-between gap-1 text-left',
          fill && 'w-full',
          className,
        )}
      >
        <span className="truncate">{value}</span>
        {!readFirst && <ChevronDown aria-hidden size={14} strokeWidth={1.5} className="shrink-0" />}
      </button>
    </EditTip>
  )
}

type DisabledButtonProps = { readonly primary?: boolean; readonly tip: string; readonly children: ReactNode }

export function DisabledButton({ primary = false, tip, children }: DisabledButtonProps) {
  return (
    <EditTip tip={tip}>
      <button type="button" className={buttonClass(primary ? 'primary' : 'secondary', 'bar')} {...inertProps(tip)}>
        {children}
      </button>
    </EditTip>
  )
}

/** Adds a second strategist to a client. The row's hover group is named "row". */
export function DisabledCoButton({ label, tip }: { readonly label: string; readonly tip: string }) {
  return (
    <RowTool tip={tip}>
      <button
        type="button"
        aria-label={label}
        {...disabledProps(tip)}
        className="rounded-tick border border-edge border-dashed px-1.5 text-secondary type-caption"
      >
        {CO_STRATEGIST_BUTTON}
      </button>
    </RowTool>
  )
}

type DisabledRemoveProps = { readonly name: string; readonly compact?: boolean; readonly tip: string }

export function DisabledRemove({ name, compact = false, tip }: DisabledRemoveProps) {
  return (
    <RowTool tip={tip}>
      <button
        type="button"
        aria-label={`${REMOVE_ROW_LABEL}: ${name}`}
        {...disabledProps(tip)}
        className={buttonClass('quiet', compact ? 'icon-small' : 'icon')}
      >
        <X aria-hidden size={compact ? 14 : 16} strokeWidth={1.5} />
      </button>
    </RowTool>
  )
}

/** Shows while the pointer is over its row. */
function RowTool({ tip, children }: { readonly tip: string; readonly children: ReactElement }) {
  return (
    <span className={ROW_TOOL_CLASS}>
      <EditTip tip={tip}>{children}</EditTip>
    </span>
  )
}
