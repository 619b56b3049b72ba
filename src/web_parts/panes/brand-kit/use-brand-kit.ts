import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { applyOwnChanges } from '../../../bridge/apply-own-changes'
import { withSubject } from '../../../renderer/shared/navigation/late-notes'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { noteUploads } from '../../../renderer/shared/unsent/note-uploads'
import { holdUntilSent } from '../../../renderer/shared/unsent/unsent-work'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { isNetworkFailure } from '../../../renderer/shared/web/web-response'
import { useToast } from '../../kit/overlays/toasts'
import { describeFailure } from '../../runtime/failures/describe-failure'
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
  writeFailureText,
} from './brand-kit-api'
import { type OpenForm, useBrandKitWork } from './brand-kit-work'
import { factsWithDraft } from './edit/facts-draft'
import { type BrandKitFacts, type BrandKitLogo, brandKitSetBy, type DeckColorChoice } from './record/brand-kit-facts'
import { useGeneration } from './use-generation'
import { useStampedRead } from './use-stamped-read'

const KIT_COPY = {
  name: 'Brand Kit',
  refreshFailed: "Couldn't refresh the brand kit. It may be out of date.",
  saveFailed: "Couldn't save the change.",
  removeFailed: "Couldn't remove the source.",
  editFailed: "Couldn't open the brand kit for editing.",
  generateFailed: "Couldn't read the brand kit, so no new one was started.",
}
const brandKitLinkAddedToast = (fileName: string) => `Added “${fileName}”.`

type LinkState = { readonly isAddingLink: boolean; readonly linkError: string | null }
export type BrandKitHandle = ReturnType<typeof useBrandKit>

/** The kit, its sources and every write to them. A write resolves to the message of its failure, or null. */
export function useBrandKit() {
  const { answer, current, edit, refetchQuietly, ...read } = useStampedRead(
    readBrandKit,
    EMPTY_BRAND_KIT,
    KIT_COPY.refreshFailed,
  )
  const { canManage, activeKit, latestKit } = answer
  const { work, changeWork } = useBrandKitWork()
  const isMounted = useIsMounted()
  const [uploadErrors, setUploadErrors] = useState<readonly string[]>([])
  const [link, setLink] = useState<LinkState>({ isAddingLink: false, linkError: null })
  const [savingCount, setSavingCount] = useState(0)
  const [busySourceIds, setBusySourceIds] = useState<readonly string[]>([])
  const generation = useGeneration(latestKit?.version ?? 0, read.refetch)
  const { showToast } = useToast()

  // What was begun in an earlier visit has ended, and only a read shows it.
  const { endedUnseen } = work
  const seenEnds = useRef(endedUnseen)
  const readEnded = useEffectEvent(() => void refetchQuietly())
  useEffect(() => {
    if (seenEnds.current !== endedUnseen) readEnded()
    seenEnds.current = endedUnseen
  }, [endedUnseen])

  /** For a pane that was opened anew meanwhile. */
  function noteEnd() {
    if (!isMounted.current) changeWork((now) => ({ endedUnseen: now.endedUnseen + 1 }))
  }

  /** How things stood before a request. */
  const begin = () => ({ knownIds: new Set(current.sources.map(({ id }) => id)), ...beginWork() })

  /** With a lost answer, a source that is new since `begun` is what was asked for. Of several files, the name tells. */
  async function take(intake: Intake, begun: ReturnType<typeof begin>, name?: string): Promise<string | null> {
    let source = intake.status === 'added' ? intake.source : undefined
    if (intake.status === 'failed' && intake.mayBeDone) {
      const kit = await readBrandKit(begun.workspaceId).catch(() => null)
      source = kit?.sources.find(
        ({ id, fileName }) => !begun.knownIds.has(id) && (name === undefined || fileName === name),
      )
    }
    if (source) edit((kit) => ({ ...kit, sources: withAddedSource(kit.sources, source) }))
    return source || intake.status === 'added' ? null : intake.message
  }

  function addFiles(files: readonly File[]) {
    setUploadErrors([])
    changeWork(({ uploadingCount }) => ({ uploadingCount: uploadingCount + files.length }))
    const begun = begin()
    const notes = noteUploads(files, begun)
    const uploads = files.map(async (file, at) => {
      const failure = await take(await addFile(file), begun, file.name)
      notes[at]?.ended(failure === null)
      const message = failure && `${file.name}: ${failure}`
      if (message && isMounted.current) setUploadErrors((messages) => [...messages, message])
      else if (message) showToast({ message, tone: 'error' })
      changeWork(({ uploadingCount }) => ({ uploadingCount: uploadingCount - 1 }))
      noteEnd()
    })
    return Promise.all(uploads)
  }

  async function addLink(url: string) {
    setLink({ isAddingLink: true, linkError: null })
    const begun = begin()
    const intake = await addLinkSource(url)
    const linkError = await take(intake, begun)
    if (linkError && !isMounted.current) showToast({ message: linkError, tone: 'error' })
    if (intake.status === 'added')
      showToast({ message: brandKitLinkAddedToast(intake.source.fileName), tone: 'success' })
    setLink({ isAddingLink: false, linkError })
    noteEnd()
    return linkError
  }

  /** A write without an answer may have landed, which only a read can show. */
  function reportWriteFailure(headline: string, error: unknown): string {
    if (isNetworkFailure(error)) void refetchQuietly()
    return writeFailureText(headline, error)
  }

  async function removeSource(sourceId: string) {
    const fileName = current.sources.find(({ id }) => id === sourceId)?.fileName
    setBusySourceIds((ids) => [...ids, sourceId])
    try {
      await requestOk('DELETE', `${BRAND_KIT_PATH}/sources/${sourceId}`)
      edit((kit) => ({ ...kit, sources: kit.sources.filter(({ id }) => id !== sourceId) }))
    } catch (error) {
      const message = reportWriteFailure(KIT_COPY.removeFailed, error)
      showToast({ message: isMounted.current ? message : withSubject(message, fileName), tone: 'error' })
      const isGone = error instanceof RequestFailure && error.status === 404
      if (isGone) edit((kit) => ({ ...kit, sources: kit.sources.filter(({ id }) => id !== sourceId) }))
    }
    setBusySourceIds((ids) => ids.filter((id) => id !== sourceId))
    noteEnd()
  }

  /** `bodyFor` may read first: all requests of a save go to the workspace in which it was asked for. */
  async function save(method: string, route: string, bodyFor: (workspaceId: string) => object): Promise<string | null> {
    const { workspaceId } = beginWork()
    const send = async () => requestOk(method, `${BRAND_KIT_PATH}/${route}`, await bodyFor(workspaceId), workspaceId)
    setSavingCount((count) => count + 1)
    try {
      await holdUntilSent(send())
      await read.refetch()
      return null
    } catch (error) {
      const message = reportWriteFailure(KIT_COPY.saveFailed, error)
      if (!isMounted.current) showToast({ message: withSubject(message, KIT_COPY.name), tone: 'error' })
      return message
    } finally {
      setSavingCount((count) => count - 1)
      noteEnd()
    }
  }

  /** The form may have been open for a while: only what was changed in it goes onto the facts of now. */
  function saveForm({ facts, draft }: OpenForm) {
    const edited = factsWithDraft(facts, draft)
    return save('PUT', 'facts', async (workspaceId) => {
      const { activeKit } = await readBrandKit(workspaceId)
      return activeKit ? applyOwnChanges(facts, edited, activeKit.facts, factId) : edited
    })
  }

  /** Null after a failure, which has been told. */
  async function readFresh(headline: string) {
    try {
      const fresh = await readBrandKit()
      void refetchQuietly()
      return fresh
    } catch (error) {
      showToast({
        message: describeFailure(headline, error, { context: 'cortex.brand_kit.read_fresh' }),
        tone: 'error',
      })
      return null
    }
  }

  return {
    ...read,
    ...link,
    ...generation,
    ...{ canManage, activeKit, latestKit, addFiles, addLink, busySourceIds, removeSource },
    uploadingCount: work.uploadingCount,
    sources: current.sources,
    isSaving: savingCount > 0,
    /** The form saves the whole facts. Started from those on screen, it could undo a change that they don't show yet. */
    async readFactsToEdit() {
      const fresh = await readFresh(KIT_COPY.editFailed)
      return (isMounted.current && fresh?.activeKit?.facts) || null
    },
    /** The newest version, and what generating again would undo, by a fresh read: colleagues set values by hand, too. */
    async readBeforeGenerating() {
      const fresh = await readFresh(KIT_COPY.generateFailed)
      if (!fresh) return null
      const { activeKit, latestKit } = fresh
      return {
        version: latestKit?.version ?? 0,
        personSetValues: activeKit ? personSetValueLabels(activeKit.facts) : [],
      }
    },
    uploadError: uploadErrors.join('\n') || null,
    form: work.form,
    changeForm: (form: OpenForm) => changeWork(() => ({ form })),
    /** A form that was changed again, on a return to the pane during its save, stays. */
    dropForm: (form: OpenForm) => changeWork((now) => (now.form === form ? { form: null } : {})),
    saveForm,
    chooseDeckColor: (job: DeckColorChoice['job'], use: DeckColorChoice['use']) =>
      save('POST', 'deck-color-choice', () => ({ job, use })),
    chooseLogoVariant: (sourceId: string, variant: BrandKitLogo['variant']) =>
      save('POST', 'logo-variant', () => ({ sourceId, variant })),
  }
}

/** Colors and fonts have a role, logos a source. Devices have an id, and rules are texts. */
function factId(fact: unknown): string | null {
  if (typeof fact === 'string') return fact
  if (typeof fact !== 'object' || fact === null) return null
  const { role, sourceId, id }: { role?: unknown; sourceId?: unknown; id?: unknown } = fact
  return [role, sourceId, id].find((key) => typeof key === 'string') ?? null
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
