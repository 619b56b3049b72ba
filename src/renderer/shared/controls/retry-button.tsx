import { Button, type ButtonProps } from './button'

const TRY_AGAIN = 'Try again'

/** Goes next to an error message. */
export function RetryButton(props: Omit<ButtonProps, 'variant' | 'children'>) {
  return (
    <Button variant="secondary" size="bar" {...props}>
      {TRY_AGAIN}
    </Button>
  )
}
