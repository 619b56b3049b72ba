/*
 * Renders the brand kit pane: loading and failure first, then the kit in use, its sources, the
 * control that generates a kit, and the preferences. Data and changes go through one handle from
 * `useBrandKit`, which is passed down as a prop, so the state kept here covers only short waits,
 * focus and whether the form is open. Editing and generating both begin with an awaited read
 * through that handle, and both stop without a change when the read gives nothing. While the edit
 * form is open, the rest of the pane is hidden but stays mounted.
 */
import { type ReactNode, useState } from 'react'
import { CortexIcon } from '../../../renderer/shared/icons/cortex-icon'
import { watchPerson } from '../../../renderer/shared/navigation/watch-person'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { FoundationEmptyState } from '../../kit/controls/foundation-surfaces'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { PaneFailed, PaneLoading } from '../pane-states'
import { useInlineForm } from '../use-inline-form'
import { BRAND_KIT_PREFERENCES_BUSY_REASON, BRAND_KIT_RETRY_LABEL } from './brand-kit-copy'
import type { OpenForm } from './brand-kit-work'
import { BrandKitEditForm } from './edit/brand-kit-edit-form'
import { draftOf } from './edit/facts-draft'
import { BrandKitPreferences } from './preferences/brand-kit-preferences'
import type { BrandKitVersion } from './record/brand-kit-facts'
import { BrandKitDropzone, BrandKitLinkInput } from './sources/source-intake'
import { BrandKitSourceList, BrandKitSourceSnapshotList } from './sources/source-lists'
import { type BrandKitHandle, useBrandKit } from './use-brand-kit'
import { BrandKitLogos } from './views/brand-kit-logos'
import { BrandKitDeckColorChoices, BrandKitDesignDevices } from './views/deck-views'
import {
  BrandKitColorNotes,
  BrandKitDifferences,
  BrandKitLook,
  BrandKitPalette,
  BrandKitTypography,
  RuleList,
} from './views/fact-views'

const BRAND_KIT_LOADING = 'Loading the brand kit…'
const BRAND_KIT_ERROR_TITLE = "Couldn't load the brand kit"
const BRAND_KIT_ERROR_BODY = 'Nothing is lost. Check your connection and try again.'
const PANE_COPY = {
  version: (version: number) => `Version ${version}`,
  edit: 'Edit',
  voice: 'Voice',
  layout: 'Layout',
  emptyTitle: 'No brand kit yet',
  emptyBody: 'An owner or an admin can generate one from the brand’s files.',
  generate: 'Generate the kit',
  generateAgain: 'Generate again',
  generating: 'Generating…',
  generatingNote: 'Reading your files. This takes a moment.',
  needsSources: 'Add a file first.',
  waitForUploads: 'Wait until the files are uploaded.',
  timedOut: 'This is taking longer than usual.',
  checkAgain: 'Check again',
  replaceTitle: 'Replace what was set by hand?',
  // The values are joined into one sentence, so `['a', 'b']` ends it with "these changes: a; b."
  replaceBody: (values: readonly string[]) =>
    `Generating reads your files afresh, and undoes these changes: ${values.join('; ')}.`,
}

export function CortexBrandKitPane() {
  const kit = useBrandKit()
  if (kit.isLoading) return <PaneLoading testId="cortex-brand-kit-loading">{BRAND_KIT_LOADING}</PaneLoading>
  // A failure takes over the pane only when there is no server payload to show. With a payload, a
  // later error leaves the kit on screen.
  if (kit.error && !kit.hasServerPayload) {
    return (
      <PaneFailed
        title={BRAND_KIT_ERROR_TITLE}
        body={BRAND_KIT_ERROR_BODY}
        retryLabel={BRAND_KIT_RETRY_LABEL}
        onRetry={kit.refetch}
      />
    )
  }
  // The view is its own component because it has hooks, which can't be called after the early
  // returns above.
  return <BrandKitPaneView kit={kit} />
}

type Props = { readonly kit: BrandKitHandle }

/** The kit in use, then its sources, then the preferences. */
function BrandKitPaneView({ kit }: Props) {
  // A form that the handle still holds when this view mounts starts open, so a draft outlives a
  // remount of the pane.
  const form = useInlineForm({ startsOpen: kit.form !== null })
  // The form shows only if the open flag and the handle's form are both there. Clearing either one
  // brings the rest of the pane back.
  const openedForm = form.isOpen ? kit.form : null
  const [isOpening, setIsOpening] = useState(false)
  // True at the start, for a form that is open from the mount. `openForm` decides it anew for each
  // later opening.
  const [takesFocus, setTakesFocus] = useState(true)
  const { canManage, activeKit, sources } = kit
  const savingReason = kit.isSaving ? BRAND_KIT_PREFERENCES_BUSY_REASON : null

  // Reads the facts, seeds a draft from them and only then opens the form. The button is busy
  // during the read.
  async function openForm() {
    setIsOpening(true)
    // The watch has to begin before the await, since it is asked afterwards whether the person
    // went on to something else during the wait.
    const hasGoneOn = watchPerson()
    const facts = await kit.readFactsToEdit()
    setIsOpening(false)
    // Without facts there is nothing to seed a draft from, so the form stays closed and an
    // existing draft isn't touched.
    if (!facts) return
    // Focus must not be pulled away from wherever the person has gone in the meantime.
    setTakesFocus(!hasGoneOn())
    // The facts are kept beside the draft: the draft has only the editable parts, while a save
    // needs the whole.
    kit.changeForm({ facts, draft: draftOf(facts) })
    form.open()
  }

  // `closed` is the form as it was in the render that made the callback. After an awaited save
  // that is the form which was submitted, and the handle is told to drop that one.
  function closeForm(closed: OpenForm) {
    form.close()
    kit.dropForm(closed)
  }

  // For a person who can't manage the kit this is `false`, which React renders as nothing. If a
  // kit is being generated while a save runs, the generating reason is the one shown.
  const editButton = canManage && (
    <FoundationButton
      ref={form.triggerRef}
      busy={isOpening}
      disabledReason={kit.isGenerating ? PANE_COPY.generating : savingReason}
      onClick={openForm}
    >
      {PANE_COPY.edit}
    </FoundationButton>
  )
  // Built once and placed in one of two spots: above the source list while there is no active kit,
  // as adding files is then the first step, and below the list once there is one.
  const intake = canManage && (
    <>
      <BrandKitDropzone onFiles={kit.addFiles} uploadingCount={kit.uploadingCount} errorMessage={kit.uploadError} />
      <BrandKitLinkInput onAddLink={kit.addLink} isAdding={kit.isAddingLink} errorMessage={kit.linkError} />
    </>
  )
  // A person who can't manage the kit, with no active kit and no sources, sees the empty state
  // alone. Hiding the rest with `hidden` instead of unmounting it keeps the local state of its
  // components while the form is open.
  return (
    <div aria-busy={kit.isRefreshing}>
      {openedForm && (
        <BrandKitEditForm
          {...openedForm}
          takesFocus={takesFocus}
          onChange={(draft) => kit.changeForm({ ...openedForm, draft })}
          onSave={() => kit.saveForm(openedForm)}
          onClose={() => closeForm(openedForm)}
        />
      )}
      {/* The form saves the whole facts, so nothing else may change them while it is open. */}
      <div hidden={openedForm !== null} className="grid grid-cols-1 gap-12">
        {activeKit && <ActiveKit kit={kit} version={activeKit} editButton={editButton} />}
        {!activeKit && !canManage && (
          <FoundationEmptyState
            icon={<CortexIcon name="kit" />}
            title={PANE_COPY.emptyTitle}
            description={PANE_COPY.emptyBody}
          />
        )}
        {(canManage || sources.length > 0) && (
          <div className="grid grid-cols-1 gap-5">
            {!activeKit && intake}
            <BrandKitSourceList
              sources={sources}
              busySourceIds={kit.busySourceIds}
              onRemove={canManage ? kit.removeSource : undefined}
            />
            {activeKit && intake}
            {canManage && <GenerateControl kit={kit} />}
          </div>
        )}
        {canManage && <BrandKitPreferences onKitChanged={kit.refetch} />}
      </div>
    </div>
  )
}

/**
 * Draws one version from its own facts. The edit button arrives ready-made because its ref and
 * busy state belong to the view above. The wrapper round the two rule lists hides itself when
 * neither puts anything in it.
 */
function ActiveKit({
  kit,
  version,
  editButton,
}: Props & { readonly version: BrandKitVersion; readonly editButton: ReactNode }) {
  const { facts } = version
  return (
    <div className="grid grid-cols-1 gap-8">
      <div className="-mb-4 flex min-h-8 items-center justify-between">
        <h2 className="type-title">{PANE_COPY.version(version.version)}</h2>
        {editButton}
      </div>
      <BrandKitPalette colors={facts.colors} />
      <BrandKitTypography fonts={facts.fonts} />
      <BrandKitLogos logos={facts.logos} canManage={kit.canManage} onChooseVariant={kit.chooseLogoVariant} />
      <BrandKitLook density={facts.density} coverStyle={facts.coverStyle} />
      <div className="grid gap-8 empty:hidden @lg:grid-cols-2">
        <RuleList
          id="cortex-brand-kit-voice-heading"
          testId="cortex-brand-kit-voice"
          heading={PANE_COPY.voice}
          rules={facts.voiceRules}
        />
        <RuleList
          id="cortex-brand-kit-layout-heading"
          testId="cortex-brand-kit-layout"
          heading={PANE_COPY.layout}
          rules={facts.layoutHabits}
        />
      </div>
      <BrandKitDesignDevices facts={facts} />
      <BrandKitDeckColorChoices
        choices={facts.deckColorChoices}
        canManage={kit.canManage}
        onChoose={kit.chooseDeckColor}
      />
      <BrandKitDifferences differences={version.differences} />
      <BrandKitColorNotes colorNotes={facts.colorNotes} />
      {!hasSameSources(version, kit) && <BrandKitSourceSnapshotList sources={version.sources} />}
    </div>
  )
}

/** With the same sources, the version's own list would only repeat the one below it. */
function hasSameSources(version: BrandKitVersion, { sources }: BrandKitHandle): boolean {
  // Turns a list into a comparable string. Sorting makes the order irrelevant: revisions `b, a`
  // and `a, b` both give `a,b`. `map` has already made a new array, so `sort` doesn't reorder the
  // caller's list.
  const revisionsOf = (files: readonly { revision: string }[]) =>
    files
      .map(({ revision }) => revision)
      .sort()
      .join()
  // One added file is enough to differ: `a` against `a,b` is false, and the version then shows its
  // own list of sources.
  return revisionsOf(version.sources) === revisionsOf(sources)
}

/**
 * Starts a generation, after a question if values set by hand would be lost. It also reports
 * progress and a timeout.
 */
function GenerateControl({ kit }: Props) {
  const confirm = useConfirm()
  const { isGenerating, generateTimedOut } = kit
  // Covers the read before generating, when `isGenerating` may not be true yet, so that the button
  // is busy from the click on.
  const [isReading, setIsReading] = useState(false)
  // This goes by the latest kit and not the active one. The same words label the confirm button of
  // the question.
  const label = kit.latestKit ? PANE_COPY.generateAgain : PANE_COPY.generate
  const emptyReason = kit.sources.length === 0 ? PANE_COPY.needsSources : null

  async function generate() {
    setIsReading(true)
    const now = await kit.readBeforeGenerating()
    // Cleared before the question is asked, so the button isn't busy while the dialog waits for an
    // answer.
    setIsReading(false)
    if (!now) return
    // The values named in the question and the version handed to `generate` come from the same
    // read, so the person agrees to replace what that version holds.
    const { version, personSetValues } = now
    const question = {
      title: PANE_COPY.replaceTitle,
      description: PANE_COPY.replaceBody(personSetValues),
      confirmLabel: label,
    }
    // With no values set by hand the first test is true and the dialog never opens. With one or
    // more, declining it ends here and nothing is generated.
    if (personSetValues.length === 0 || (await confirm(question))) await kit.generate(version)
  }

  // Running uploads take precedence over the missing-file reason: with no sources and one upload
  // under way, the button says to wait, not to add a file. After a timeout, the second button only
  // refetches and doesn't start another generation.
  return (
    <div className="flex flex-wrap items-center gap-3">
      <FoundationButton
        tone="primary"
        size="lg"
        busy={isGenerating || isReading}
        disabledReason={kit.uploadingCount > 0 ? PANE_COPY.waitForUploads : emptyReason}
        onClick={generate}
      >
        {isGenerating ? PANE_COPY.generating : label}
      </FoundationButton>
      <p role="status" className="text-secondary">
        {isGenerating && PANE_COPY.generatingNote}
        {generateTimedOut && PANE_COPY.timedOut}
      </p>
      {generateTimedOut && (
        <FoundationButton size="sm" busy={kit.isRefreshing} onClick={kit.refetch}>
          {PANE_COPY.checkAgain}
        </FoundationButton>
      )}
    </div>
  )
}
