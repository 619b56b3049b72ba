/*
 * Fills the offer window from the recorder's state: an offer card, a card with a retry when
 * loading failed, or nothing. OfferApp creates the open and close requests once and hands the same
 * pair to whichever card is up, so both cards act through the same requests. The card's height
 * goes back over the bridge, so that the window can fit it.
 */
import type { DesktopApi } from '../../bridge/contract'
import { isOfferState } from '../../bridge/recorder/recorder-state'
import { Button } from '../shared/controls/button'
import { FormError } from '../shared/fields/form-error'
import { VemraLogo } from '../shared/icons/vemra-logo'
import { useEscapeCloses } from '../shared/layout/use-escape-closes'
import { useFitCard } from '../shared/layout/use-fit-card'
import { recorderArea } from '../shared/reads/state-areas'
import { useRetryableRemoteState } from '../shared/reads/use-remote-state'
import { ButtonRow, FloatingOffer, OpenVemraButton, OpenVemraError } from './floating-offer'
import { type CloseRequest, closingOf } from './offer-card'
import { type OpenRequest, useCloseOffer, useOpenVemra } from './window-requests'

const OFFER_LOAD_COPY = { loadFailed: "Couldn't load this call.", tryAgain: 'Try again' }

/**
 * Defined outside the component, so it stays the same function from one render to the next.
 */
const fitOffer = (bridge: DesktopApi, height: number) => bridge.floating.fitOffer(height)

/** The root of the offer's window. The window is transparent, and the padding holds the card's shadow. */
export function OfferApp() {
  const { view, retry } = useRetryableRemoteState(recorderArea)
  const requests = { openVemra: useOpenVemra(), closeCard: useCloseOffer() }
  // In other states, such as loading, the window draws no card and Escape does nothing. After a
  // failed load, Escape closes the window.
  const hasCard = isOfferState(view) || view.status === 'error'
  // A detected call waits for its answer: a stray Escape must not lose the offer.
  useEscapeCloses(hasCard && view.status !== 'call-detected' ? requests.closeCard.onClose : null)

  // `main` is rendered even without a card, so the ref that measures it stays attached. Inside,
  // whatever isn't an offer state must be the error, because `hasCard` lets nothing else through.
  return (
    <main ref={useFitCard(fitOffer, 'floating.fit_offer_failed')} className="select-none p-4">
      {hasCard && (
        <div className="overflow-hidden rounded-dialog border border-border shadow-window">
          {isOfferState(view) ? (
            <FloatingOffer state={view} {...requests} />
          ) : (
            <LoadFailedCard retry={retry} {...requests} />
          )}
        </div>
      )}
    </main>
  )
}

type LoadFailedCardProps = { retry: () => void; openVemra: OpenRequest; closeCard: CloseRequest }

/**
 * Opening and closing can fail independently, so their messages have separate places below the
 * load error and may show together.
 */
function LoadFailedCard({ retry, openVemra, closeCard }: LoadFailedCardProps) {
  const closing = closingOf(closeCard)
  return (
    <div className="flex flex-col gap-3 bg-elevated p-4">
      <div className="flex min-h-6 items-center">
        <VemraLogo size="xs" />
        {closing.button}
      </div>
      <FormError>{OFFER_LOAD_COPY.loadFailed}</FormError>
      <OpenVemraError openVemra={openVemra} />
      {closing.error}
      <ButtonRow>
        <Button onClick={retry}>{OFFER_LOAD_COPY.tryAgain}</Button>
        <OpenVemraButton openVemra={openVemra} />
      </ButtonRow>
    </div>
  )
}
