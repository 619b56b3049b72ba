import { Button, type ButtonProps } from './button'

const RETRY_COPY = { tryAgain: 'Try again' }

/** Goes next to an error message. */
export function RetryButton(props: Omit<ButtonProps, 'variant' | 'children'>) {
  return (
    <Button variant="secondary" size="bar" {...props}>
      {RETRY_COPY.tryAgain}
    </Button>
  )
}
