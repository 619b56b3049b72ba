import { Link } from '../navigation/link'
import { codeFrom } from './request-failure'

const OUT_OF_CREDITS_STATUS = 402
const OUT_OF_CREDITS_CODE = 'out_of_credits'
export const OUT_OF_CREDITS_CHAT_COPY =
  "Your workspace is out of credits, so this message wasn't sent. Add credits to keep chatting."
export const OUT_OF_CREDITS_FEATURE_COPY =
  "Your workspace is out of credits, so this didn't run. Add credits to use it again."
export const OUT_OF_CREDITS_BILLING_PATH = '/settings/billing'
export const OUT_OF_CREDITS_BILLING_LABEL = 'Open Billing'

export function isOutOfCreditsResponse(status: number, body: unknown): boolean {
  return status === OUT_OF_CREDITS_STATUS && codeFrom(body) === OUT_OF_CREDITS_CODE
}

function isOutOfCreditsMessage(message: string): boolean {
  return message === OUT_OF_CREDITS_FEATURE_COPY || message === OUT_OF_CREDITS_CHAT_COPY
}

/** Everybody is offered the link: the billing page itself tells who may add credits. */
export function useViewerCanOpenBilling(): boolean {
  return true
}

/** Shows any error message, and adds the way to the billing page to those about credits. */
export function OutOfCreditsAwareMessage({ message }: { readonly message: string }) {
  const canOpenBilling = useViewerCanOpenBilling()
  if (!canOpenBilling || !isOutOfCreditsMessage(message)) return message
  return (
    <>
      {message}{' '}
      <Link href={OUT_OF_CREDITS_BILLING_PATH} className="font-medium underline underline-offset-2">
        {OUT_OF_CREDITS_BILLING_LABEL}
      </Link>
    </>
  )
}
