import { useEffect, useRef, useState } from 'react'
import { openWebLink } from '../../../renderer/shared/web/open-web-link'
import { useToast } from '../../kit/overlays/toasts'
import { describeWriteFailure } from '../../runtime/failures/describe-failure'
import {
  isOutOfCreditsResponse,
  OUT_OF_CREDITS_BILLING_LABEL,
  OUT_OF_CREDITS_BILLING_PATH,
  OUT_OF_CREDITS_FEATURE_COPY,
  useViewerCanOpenBilling,
} from '../../runtime/failures/out-of-credits'
import { RequestFailure } from '../../runtime/failures/request-failure'
import { requestOk } from '../../runtime/relay/request-ok'
import {
  addFile,
  addLinkSource,
  BRAND_KIT_PATH,
  EMPTY_BRAND_KIT,
  type Intake,
  readBrandKit,
  withAddedSource,
} from './brand-kit-api'
import { type BrandKitFacts, type BrandKitLogo, brandKitSetBy, type DeckColorChoice } from './record/brand-kit-facts'
import { useStampedRead } from './use-stamped-read'

const GENERATE_POLL_MS = 1_500
const GENERATE_WAIT_MS = 120_000
const OUT_OF_CREDITS_TOAST_MS = 10_000

const KIT_COPY = {
  refreshFailed: "Couldn't refresh the brand kit. It may be out of date.",
  saveFailed: "Couldn't save the change.",
  removeFailed: "Couldn't remove the source.",
  generateFailed: "Couldn't generate the brand kit.",
  maybeDone: 'No answer came, so this may or may not have gone through. Check your connection.',
  generated: 'The brand kit is ready.',
  askForCredits: 'Ask a workspace owner or admin to add credits.',
}
const brandKitLinkAddedToast = (fileName: string) => `Added “${fileName}”.`

export type BrandKitHandle = ReturnType<typeof useBrandKit>

/** The kit, its sources and every write to them. A write resolves to the message of its failure, or null. */
export function useBrandKit() {
  const { answer, current, edit, ...read } = useStampedRead(readBrandKit, EMPTY_BRAND_KIT, KIT_COPY.refreshFailed)
  const { canManage, activeKit, latestKit } = answer
  const [uploadingCount, setUploadingCount] = useState(0)
  const [uploadErrors, setUploadErrors] = useState<readonly string[]>([])
  const [link, setLink] = useState<{ isAddingLink: boolean; linkError: string | null }>({
    isAddingLink: false,
    linkError: null,
  })
  const [busySourceIds, setBusySourceIds] = useState<readonly string[]>([])
  const generation = useGeneration(latestKit?.version ?? 0, read.refetch)
  const { showToast } = useToast()

  function take(intake: Intake): string | null {
    if (intake.status === 'failed') return intake.message
    edit((kit) => ({ ...kit, sources: withAddedSource(kit.sources, intake.source) }))
    return null
  }

  function addFiles(files: readonly File[]) {
    setUploadErrors([])
    setUploadingCount((count) => count + files.length)
    const uploads = files.map(async (file) => {
      const message = take(await addFile(file))
      if (message) setUploadErrors((messages) => [...messages, `${file.name}: ${message}`])
      setUploadingCount((count) => count - 1)
    })
    return Promise.all(uploads)
  }

  async function addLink(url: string) {
    setLink({ isAddingLink: true, linkError: null })
    const intake = await addLinkSource(url)
    const linkError = take(intake)
    if (intake.status === 'added')
      showToast({ message: brandKitLinkAddedToast(intake.source.fileName), tone: 'success' })
    setLink({ isAddingLink: false, linkError })
    return linkError
  }

  async function removeSource(sourceId: string) {
    setBusySourceIds((ids) => [...ids, sourceId])
    try {
      await requestOk('DELETE', `${BRAND_KIT_PATH}/sources/${sourceId}`)
      edit((kit) => ({ ...kit, sources: kit.sources.filter(({ id }) => id !== sourceId) }))
    } catch (error) {
      showToast({ message: failureText(KIT_COPY.removeFailed, error), tone: 'error' })
    }
    setBusySourceIds((ids) => ids.filter((id) => id !== sourceId))
  }

  async function save(method: string, route: string, body: object): Promise<string | null> {
    try {
      await requestOk(method, `${BRAND_KIT_PATH}/${route}`, body)
    } catch (error) {
      return failureText(KIT_COPY.saveFailed, error)
    }
    await read.refetch()
    return null
  }

  return {
    ...read,
    ...link,
    ...generation,
    ...{ canManage, activeKit, latestKit, addFiles, uploadingCount, addLink, busySourceIds, removeSource },
    sources: current.sources,
    uploadError: uploadErrors.join('\n') || null,
    personSetValues: activeKit ? personSetValueLabels(activeKit.facts) : [],
    saveFacts: (facts: BrandKitFacts) => save('PUT', 'facts', facts),
    chooseDeckColor: (job: DeckColorChoice['job'], use: DeckColorChoice['use']) =>
      save('POST', 'deck-color-choice', { job, use }),
    chooseLogoVariant: (sourceId: string, variant: BrandKitLogo['variant']) =>
      save('POST', 'logo-variant', { sourceId, variant }),
  }
}

/** Generating outlasts a request, so the server only accepts it. The kit is then read until a newer version is there. */
function useGeneration(version: number, refetch: () => Promise<void>) {
  const [run, setRun] = useState<{ readonly from: number; readonly timedOut: boolean } | null>(null)
  const isMounted = useRef(true)
  const { showToast } = useToast()
  const reportOutOfCredits = useOutOfCreditsToast()
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
    }
  }, [])

  async function newerVersionArrives(): Promise<boolean> {
    const deadline = Date.now() + GENERATE_WAIT_MS
    while (isMounted.current && Date.now() < deadline) {
      await new Promise((resolve) => setTimeout(resolve, GENERATE_POLL_MS))
      const kit = await readBrandKit().catch(() => null) // The next poll may get through.
      if ((kit?.latestKit?.version ?? 0) > version) return true
    }
    return false
  }

  async function generate() {
    setRun({ from: version, timedOut: false })
    try {
      await requestOk('POST', `${BRAND_KIT_PATH}/generate`)
      if (!(await newerVersionArrives())) return setRun({ from: version, timedOut: true })
      await refetch()
      showToast({ message: KIT_COPY.generated, tone: 'success' })
    } catch (error) {
      const lacksCredits = error instanceof RequestFailure && isOutOfCreditsResponse(error.status, error.body)
      if (lacksCredits) reportOutOfCredits(OUT_OF_CREDITS_FEATURE_COPY, openWebLink)
      else showToast({ message: failureText(KIT_COPY.generateFailed, error), tone: 'error' })
    }
    setRun(null)
  }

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
    const content = canOpenBilling ? { message, action } : { message: `${message} ${KIT_COPY.askForCredits}` }
    showToast({ ...content, tone: 'error', durationMs: OUT_OF_CREDITS_TOAST_MS })
  }
}

function failureText(headline: string, error: unknown): string {
  return describeWriteFailure(headline, KIT_COPY.maybeDone, error, { context: 'cortex.brand_kit.write' })
}

/** What generating again would undo. The variants that people chose for logos survive it. */
function personSetValueLabels({ colors, fonts, removedDeckDevices = [] }: BrandKitFacts): string[] {
  return [
    ...colors.filter((color) => brandKitSetBy(color) === 'person').map(({ role, hex }) => `${role} color ${hex}`),
    ...fonts
      .filter((font) => brandKitSetBy(font) === 'person')
      .map(({ role, requested }) => `${role} font ${requested}`),
    ...removedDeckDevices.map(({ sentence }) => `removed design device “${sentence}”`),
  ]
}
