/*
 * Starts the generation of a brand kit and follows it to its end. A run is noted in the shared
 * work state before the request goes out, then the kit is polled until its version exceeds the one
 * at the press. Success and failure end in a toast and clear the run, whereas a timeout leaves it
 * there, marked as such. Since the waiting doesn't depend on the pane, each step that touches the
 * screen asks first whether it is still mounted.
 */
import { type BegunWork, beginWork } from '../../../renderer/shared/unsent/begin-work'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { openWebLink } from '../../../renderer/shared/web/open-web-link'
import { useToast } from '../../kit/overlays/toasts'
import {
  isOutOfCreditsResponse,
  OUT_OF_CREDITS_BILLING_LABEL,
  OUT_OF_CREDITS_BILLING_PATH,
  OUT_OF_CREDITS_FEATURE_COPY,
  useViewerCanOpenBilling,
} from '../../runtime/failures/out-of-credits'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { requestOk } from '../../runtime/relay/request-ok'
import { BRAND_KIT_PATH, readBrandKit, writeFailureText } from './brand-kit-api'
import { useBrandKitWork } from './brand-kit-work'

/**
 * One read every 2 seconds for 90 seconds makes at most about 45 reads, fewer if the answers are
 * slow.
 */
const GENERATE_POLL_MS = 2_000
const GENERATE_WAIT_MS = 90_000
const OUT_OF_CREDITS_TOAST_MS = 10_000

const GENERATION_COPY = {
  done: 'The brand kit is ready.',
  failed: "Couldn't generate the brand kit.",
  askForCredits: 'Ask a workspace owner or admin to add credits.',
}

/**
 * Generating outlasts a request, so the server only accepts it. The kit is then read until a newer version is there, also
 * once the pane has gone.
 */
export function useGeneration(version: number, refetch: () => Promise<void>) {
  const { work, changeWork } = useBrandKitWork()
  // Null when idle. `timedOut` is false during the wait and true once it was given up.
  const { run } = work
  const isMounted = useIsMounted()
  const { showToast } = useToast()
  const reportOutOfCredits = useOutOfCreditsToast()

  async function newerVersionArrives(from: number, { workspaceId, isOver }: BegunWork): Promise<boolean> {
    const deadline = Date.now() + GENERATE_WAIT_MS
    // Checked before each pause, so the last read can end a little after the deadline.
    while (!isOver() && Date.now() < deadline) {
      await new Promise((resolve) => setTimeout(resolve, GENERATE_POLL_MS))
      const kit = await readBrandKit(workspaceId).catch(() => null) // The next poll may get through.
      // A failed read or a kit without a version counts as 0 and never as newer. From 0, the first
      // version, 1, is enough.
      if ((kit?.latestKit?.version ?? 0) > from) return true
    }
    return false
  }

  /** `from`: the newest version at the press, which may be a colleague's that isn't on screen yet. */
  async function generate(from: number) {
    // Taken before the first wait, so that the request and all polls stay with the workspace of
    // the press.
    const begun = beginWork()
    changeWork(() => ({ run: { from, timedOut: false } }))
    try {
      await requestOk('POST', `${BRAND_KIT_PATH}/generate`, undefined, begun.workspaceId)
      // Returns before the run is cleared at the end. Otherwise the timeout could not be shown.
      if (!(await newerVersionArrives(from, begun))) return changeWork(() => ({ run: { from, timedOut: true } }))
      if (isMounted.current) await refetch()
      showToast({ message: GENERATION_COPY.done, tone: 'success' })
    } catch (error) {
      const lacksCredits = error instanceof RequestFailure && isOutOfCreditsResponse(error.status, error.body)
      if (lacksCredits) reportOutOfCredits(OUT_OF_CREDITS_FEATURE_COPY, openWebLink)
      else showToast({ message: writeFailureText(GENERATION_COPY.failed, error), tone: 'error' })
    }
    // Reached after success and failure alike. With the pane gone, the raised count tells a newly
    // opened one to read again.
    changeWork(({ endedUnseen }) => ({ run: null, endedUnseen: endedUnseen + (isMounted.current ? 0 : 1) }))
  }

  // The timeout shows only while the version on screen is the one from the press. With `from` 3,
  // it disappears as soon as version 4 is read, however late.
  return {
    generate,
    isGenerating: run?.timedOut === false,
    generateTimedOut: run?.timedOut === true && run.from === version,
  }
}

function useOutOfCreditsToast() {
  const { showToast } = useToast()
  const canOpenBilling = useViewerCanOpenBilling()
  return (message: string, navigate: (path: string) => void) => {
    const action = { label: OUT_OF_CREDITS_BILLING_LABEL, onClick: () => navigate(OUT_OF_CREDITS_BILLING_PATH) }
    // Only those who can open billing get the button. The others are told whom to ask.
    const content = canOpenBilling ? { message, action } : { message: `${message} ${GENERATION_COPY.askForCredits}` }
    showToast({ ...content, tone: 'error', durationMs: OUT_OF_CREDITS_TOAST_MS })
  }
}
