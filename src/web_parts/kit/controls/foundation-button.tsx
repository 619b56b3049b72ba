import { Button, type ButtonProps } from '../../../renderer/shared/controls/button'
import { buttonClass } from '../../../renderer/shared/controls/button-class'

/** Why a control without an action is disabled, unless its owner gives a reason. */
export const PREVIEW_ONLY = 'Preview only'

const VARIANTS = { neutral: 'secondary', primary: 'primary', destructive: 'delete' } as const
const SIZES = { sm: 'small', default: 'bar', lg: 'form' } as const
const ICON_SIZES = { sm: 'icon-small', default: 'icon', lg: 'icon-form' } as const

interface ButtonLook {
  readonly tone?: keyof typeof VARIANTS
  readonly size?: keyof typeof SIZES
  readonly iconOnly?: boolean
}

type FoundationButtonProps = ButtonLook & Omit<ButtonProps, 'variant' | 'size'> & { readonly describedById?: string }

/** Without `onClick` it is disabled, unless it submits a form. */
export function FoundationButton({
  tone,
  size,
  iconOnly,
  describedById,
  disabledReason,
  ...rest
}: FoundationButtonProps) {
  const hasAction = rest.onClick !== undefined || rest.type === 'submit'
  return (
    <Button
      aria-describedby={describedById}
      {...rest}
      {...sharedLookOf({ tone, size, iconOnly })}
      disabledReason={disabledReason || (hasAction ? null : PREVIEW_ONLY)}
    />
  )
}

/** For links and other elements that must look like a kit button. */
export function foundationButtonClassName(look: ButtonLook = {}): string {
  const { variant, size } = sharedLookOf(look)
  return buttonClass(variant, size)
}

function sharedLookOf({ tone = 'neutral', size = 'default', iconOnly = false }: ButtonLook) {
  return { variant: VARIANTS[tone], size: iconOnly ? ICON_SIZES[size] : SIZES[size] }
}
