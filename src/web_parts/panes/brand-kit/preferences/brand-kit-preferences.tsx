/*
 * Shows the reporter agent's noticed habits and the confirmed ones, and lets the user confirm,
 * dismiss or remove them. One `useReporterPreferences` call holds all the data. Its result goes
 * down whole as `preferences`, so the rows share one list of busy keys and one set of write
 * functions. The outer component chooses between loading, error, nothing and the section. A row's
 * click then goes back through `confirm`, `dismiss` or `remove`, after a dialog for colour changes
 * and removals.
 */
import type { ReactNode } from 'react'
import { counted } from '../../../../bridge/counted'
import { AimedRows } from '../../../../renderer/shared/controls/aimed-rows'
import { useSteady } from '../../../../renderer/shared/controls/use-steady'
import { passFocusOn } from '../../../../renderer/shared/focus/pass-focus-on'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { foundationSectionCardClassName } from '../../../kit/controls/foundation-surfaces'
import { DateLabel } from '../../../kit/dates/date-label'
import { useConfirm } from '../../../kit/overlays/confirm-dialog'
import { PaneLoading } from '../../pane-states'
import {
  BRAND_KIT_COLOR_ROLE_LABEL,
  BRAND_KIT_PREFERENCES_BUSY_REASON,
  BRAND_KIT_RETRY_LABEL,
  srOnlySentence,
} from '../brand-kit-copy'
import { ActionRow, ColorCode, EYEBROW_CLASS, Group, ROWS_CLASS } from '../views/view-parts'
import {
  type ColourProposal,
  type ConfirmedEntry,
  isColourProposal,
  type Proposal,
  type ReporterPreferences,
  useReporterPreferences,
} from './use-reporter-preferences'

const BRAND_KIT_PREFERENCES_LOADING = 'Loading the preferences…'
const BRAND_KIT_PREFERENCES_ERROR = "Couldn't load the preferences."
const BRAND_KIT_PREFERENCES_EYEBROW = 'Reports'
const BRAND_KIT_PREFERENCES_TITLE = 'Preferences'
const BRAND_KIT_PREFERENCES_LEDE = 'Habits that the reporter agent noticed in your decks. It follows those you confirm.'
const BRAND_KIT_PREFERENCES_NOTICED_HEADING = 'Noticed'
const BRAND_KIT_PREFERENCES_NOTICED_EMPTY = 'Nothing new has been noticed.'
const BRAND_KIT_PREFERENCES_CONFIRMED_HEADING = 'Confirmed'
const BRAND_KIT_PREFERENCES_CONFIRMED_EMPTY = 'No preference has been confirmed yet.'
const BRAND_KIT_PREFERENCES_CONFIRM_LABEL = 'Confirm'
const BRAND_KIT_PREFERENCES_DISMISS_LABEL = 'Dismiss'
const BRAND_KIT_PREFERENCES_CONFIRMED_LABEL = 'Confirmed'
const BRAND_KIT_PREFERENCES_REMOVE_LABEL = 'Remove'
const BRAND_KIT_PREFERENCES_REMOVE_TITLE = 'Remove this preference?'
const BRAND_KIT_PREFERENCES_REMOVE_CONFIRM_LABEL = 'Remove preference'
const BRAND_KIT_PREFERENCES_REMOVE_CANCEL_LABEL = 'Keep it'
const BRAND_KIT_COLOR_PROPOSAL_CURRENT_LABEL = 'Now'
const BRAND_KIT_COLOR_PROPOSAL_SUGGESTED_LABEL = 'Suggested'
const BRAND_KIT_COLOR_PROPOSAL_CONFIRM_LABEL = 'Change color'
const BRAND_KIT_COLOR_PROPOSAL_CANCEL_LABEL = 'Keep color'
const brandKitPreferenceSeenIn = (count: number) => `Seen in ${counted(count, 'deck')}`
/**
 * A label that is null, absent or empty leaves the parentheses out. With the label "Sky" the name
 * ends in "colour (Sky)", otherwise it ends in "colour".
 */
const brandKitColorProposalName = ({ kitRole, fromLabel }: ColourProposal) =>
  `${BRAND_KIT_COLOR_ROLE_LABEL[kitRole]} colour${fromLabel ? ` (${fromLabel})` : ''}`
/**
 * Serves as the row's subject for screen readers, so the buttons name both colours, as in "… from
 * #112233 to #AABBCC".
 */
const brandKitColorProposalChange = (proposal: ColourProposal) =>
  `${brandKitColorProposalName(proposal)} from ${proposal.fromColour} to ${proposal.toColour}`
const brandKitColorProposalConfirmTitle = (name: string) => `Change “${name}”?`
const brandKitColorProposalConfirmDescription = ({ fromColour, toColour }: ColourProposal) =>
  `The brand kit will use ${toColour} in place of ${fromColour}.`

/**
 * The checks run in a fixed order: loading, then an error with nothing to show, then permission.
 * `onKitChanged` goes straight to the hook, which calls it when a colour confirmation changed the
 * kit or may have done so.
 */
export function BrandKitPreferences({ onKitChanged }: { readonly onKitChanged?: () => void }) {
  const preferences = useReporterPreferences(onKitChanged)
  if (preferences.isLoading)
    return <PaneLoading testId="cortex-brand-kit-preferences-loading">{BRAND_KIT_PREFERENCES_LOADING}</PaneLoading>
  // An error takes over the pane only while there is no server payload. Once there is one, a
  // failed refresh leaves the section and its rows on screen.
  if (preferences.error && !preferences.hasServerPayload) {
    return (
      <div
        ref={passFocusOn}
        role="alert"
        data-testid="cortex-brand-kit-preferences-error"
        className="flex items-center gap-3 text-secondary"
      >
        {BRAND_KIT_PREFERENCES_ERROR}
        <FoundationButton size="sm" onClick={preferences.refetch}>
          {BRAND_KIT_RETRY_LABEL}
        </FoundationButton>
      </div>
    )
  }
  // React renders `false` as nothing, so a user who can't manage preferences sees no section. A
  // read answered with 403 ends here too, because it yields the empty payload.
  return preferences.canManage && <BrandKitPreferencesSection preferences={preferences} />
}

type Props = { readonly preferences: ReporterPreferences }

function BrandKitPreferencesSection({ preferences }: Props) {
  const { proposals, confirmed } = preferences
  // The rows and the empty note follow `steady`, not `proposals`. A row can therefore hold a
  // proposal that the current list lacks, and `ProposalFrame` checks for that and locks the row.
  const steady = useSteady(proposals, ({ key }) => key)
  return (
    <section
      data-testid="cortex-brand-kit-preferences"
      className={`${foundationSectionCardClassName} grid grid-cols-1 gap-6 p-5`}
    >
      <div>
        <p className={EYEBROW_CLASS}>{BRAND_KIT_PREFERENCES_EYEBROW}</p>
        <h2 className="type-title">{BRAND_KIT_PREFERENCES_TITLE}</h2>
        <p className="text-secondary">{BRAND_KIT_PREFERENCES_LEDE}</p>
      </div>
      <Group id="cortex-brand-kit-noticed-heading" heading={BRAND_KIT_PREFERENCES_NOTICED_HEADING}>
        {steady.length === 0 && <p className="text-muted">{BRAND_KIT_PREFERENCES_NOTICED_EMPTY}</p>}
        <AimedRows>
          <ul data-testid="cortex-brand-kit-noticed" className={ROWS_CLASS}>
            {steady.map((proposal) =>
              isColourProposal(proposal) ? (
                <BrandKitColourProposalRow key={proposal.key} {...{ proposal, preferences }} />
              ) : (
                <BrandKitProposalRow key={proposal.key} {...{ proposal, preferences }} />
              ),
            )}
          </ul>
        </AimedRows>
      </Group>
      <Group id="cortex-brand-kit-confirmed-heading" heading={BRAND_KIT_PREFERENCES_CONFIRMED_HEADING}>
        {confirmed.length === 0 && <p className="text-muted">{BRAND_KIT_PREFERENCES_CONFIRMED_EMPTY}</p>}
        <ul data-testid="cortex-brand-kit-confirmed-list" className={ROWS_CLASS}>
          {confirmed.map((entry) => (
            <BrandKitConfirmedRow key={entry.key} {...{ entry, preferences }} />
          ))}
        </ul>
      </Group>
    </section>
  )
}

/**
 * Confirming here sends no colour, so the hook posts the plain `confirm` action, and it does so at
 * once without a dialog.
 */
function BrandKitProposalRow({ proposal, preferences }: Props & { readonly proposal: Proposal }) {
  const { key, sentence } = proposal
  return (
    <ProposalFrame {...{ proposal, preferences }} subject={sentence} onConfirm={() => preferences.confirm(key)}>
      <p className="type-strong">{sentence}</p>
    </ProposalFrame>
  )
}

/** A colour proposal changes the kit itself, so confirming it asks first. */
function BrandKitColourProposalRow({ proposal, preferences }: Props & { readonly proposal: ColourProposal }) {
  const ask = useConfirm()
  const name = brandKitColorProposalName(proposal)

  // The row isn't busy while the dialog is open, because the key is marked only when the request
  // starts. The question and the request both use the proposal this render was given, so the
  // colour that is sent is the one the user read about, even if the list was refreshed meanwhile.
  async function confirm() {
    const isConfirmed = await ask({
      title: brandKitColorProposalConfirmTitle(name),
      description: brandKitColorProposalConfirmDescription(proposal),
      confirmLabel: BRAND_KIT_COLOR_PROPOSAL_CONFIRM_LABEL,
      cancelLabel: BRAND_KIT_COLOR_PROPOSAL_CANCEL_LABEL,
    })
    // Passing `fromColour` is what makes the hook post `confirm-color` instead of `confirm`. The
    // schema admits only full hex codes, so the value is never empty and the hook's truthiness
    // test holds.
    if (isConfirmed) await preferences.confirm(proposal.key, proposal.fromColour)
  }

  return (
    <ProposalFrame {...{ proposal, preferences }} subject={brandKitColorProposalChange(proposal)} onConfirm={confirm}>
      <p className="type-strong">{name}</p>
      <p data-testid="cortex-brand-kit-colour-change">
        <ColorCode label={BRAND_KIT_COLOR_PROPOSAL_CURRENT_LABEL} hex={proposal.fromColour} />
        <ColorCode label={BRAND_KIT_COLOR_PROPOSAL_SUGGESTED_LABEL} hex={proposal.toColour} />
      </p>
    </ProposalFrame>
  )
}

type FrameProps = Props & {
  readonly proposal: Proposal
  readonly subject: string
  /**
   * The result is ignored, so an async handler may be passed. A failed request reaches the user as
   * a toast from the hook, not through this callback.
   */
  readonly onConfirm: () => void
  readonly children: ReactNode
}

function ProposalFrame({ proposal, preferences, subject, onConfirm, children }: FrameProps) {
  const { key, evidenceDeckCount } = proposal
  // Compares object identity, not keys. A row that still holds an object from an earlier payload
  // counts as gone even if the current list has a proposal with the same key.
  const hasGone = !preferences.proposals.includes(proposal)
  // Both buttons spread this object, so they lock together. While a confirmation is running, the
  // same proposal can't be dismissed from this row, but the other rows stay usable.
  const row = { subject, busy: hasGone || preferences.busyKeys.includes(key) }
  const actions = (
    <>
      <RowButton {...row} tone="primary" label={BRAND_KIT_PREFERENCES_CONFIRM_LABEL} onClick={onConfirm} />
      <RowButton {...row} label={BRAND_KIT_PREFERENCES_DISMISS_LABEL} onClick={() => preferences.dismiss(key)} />
    </>
  )
  return (
    <ActionRow testId="cortex-brand-kit-proposal" busy={row.busy} hasGone={hasGone} actions={actions}>
      {children}
      <p className="text-muted type-caption">{brandKitPreferenceSeenIn(evidenceDeckCount)}</p>
    </ActionRow>
  )
}

/**
 * This row needs no check for a vanished entry, since the section maps the current confirmed list
 * directly.
 */
function BrandKitConfirmedRow({
  entry: { key, sentence, confirmedAt },
  preferences,
}: Props & { readonly entry: ConfirmedEntry }) {
  const ask = useConfirm()
  const busy = preferences.busyKeys.includes(key)

  // The sentence becomes the dialog's description because the title is the same for every entry,
  // and the user must see which one is about to go.
  async function remove() {
    const question = {
      title: BRAND_KIT_PREFERENCES_REMOVE_TITLE,
      description: sentence,
      confirmLabel: BRAND_KIT_PREFERENCES_REMOVE_CONFIRM_LABEL,
      cancelLabel: BRAND_KIT_PREFERENCES_REMOVE_CANCEL_LABEL,
    }
    // Declining ends here: no request is sent and the row is never marked busy.
    if (await ask({ ...question, tone: 'danger' })) await preferences.remove(key)
  }

  const button = (
    <RowButton
      tone="destructive"
      label={BRAND_KIT_PREFERENCES_REMOVE_LABEL}
      subject={sentence}
      busy={busy}
      onClick={remove}
    />
  )
  return (
    <ActionRow testId="cortex-brand-kit-confirmed" busy={busy} actions={button}>
      <p>{sentence}</p>
      <p className="text-muted type-caption">
        {BRAND_KIT_PREFERENCES_CONFIRMED_LABEL} <DateLabel iso={confirmedAt} format="medium" />
      </p>
    </ActionRow>
  )
}

type RowButtonProps = {
  readonly label: string
  /** What it acts on, for screen readers. */
  readonly subject: string
  readonly busy: boolean
  /**
   * Dismiss passes no tone and so takes the default look of `FoundationButton`.
   */
  readonly tone?: 'primary' | 'destructive'
  readonly onClick: () => void
}

/**
 * `label`, `subject` and `busy` are taken out so that only `tone` and `onClick` are spread onto
 * the button. Rows repeat the same visible labels, so the hidden subject is what tells one Confirm
 * or Remove from the next for a screen reader.
 */
function RowButton({ label, subject, busy, ...button }: RowButtonProps) {
  return (
    <FoundationButton {...button} size="sm" disabledReason={busy ? BRAND_KIT_PREFERENCES_BUSY_REASON : null}>
      {label}
      <span className="sr-only">{srOnlySentence(subject)}</span>
    </FoundationButton>
  )
}
