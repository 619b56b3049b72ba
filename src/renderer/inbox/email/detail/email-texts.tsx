// What strangers and agents wrote. All of it is shown as plain text.
import { Fragment, type ReactNode } from 'react'
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { cx } from '../../../shared/cx'
import { inboxAge } from '../../../shared/dates/inbox-age'
import { InboxAvatar } from '../../rows/inbox-faces'
import { EMAIL_COPY } from '../email-copy'
import { emailName } from '../list/email-row-text'

type Props = { readonly draft: EmailDraft }

/**
 * React puts the string in as text, so markup in it shows as characters. The line breaks of the
 * message are kept, and dir="auto" takes the direction from the text itself.
 */
export function PlainText({ text, className }: { readonly text: string; readonly className?: string }) {
  // An empty paragraph would still take up a row and a gap in the grids around it.
  if (text === '') return null
  return (
    <p dir="auto" className={cx('select-text whitespace-pre-wrap wrap-anywhere', className)}>
      {text}
    </p>
  )
}

/**
 * Opens apart from the app; rel keeps the opened page from getting a referrer or a handle on this
 * window.
 */
function OutsideLink({ href, children }: { readonly href: string; readonly children: ReactNode }) {
  return (
    <a href={href} target="_blank" rel="noreferrer noopener" className="text-accent underline underline-offset-2">
      {children}
    </a>
  )
}

export function EmailOriginal({ draft, now }: Props & { readonly now: number }) {
  // A sender made only of spaces counts as missing and gives way to the draft's name.
  const sender = draft.original.from.trim() || emailName(draft)
  const at = draft.original.at.trim()
  // With null the dot goes along with the time, so the name is not followed by a loose separator.
  const age = inboxAge(at, now)
  return (
    <section aria-label={EMAIL_COPY.originalMessage} className="flex items-start gap-3">
      <InboxAvatar name={sender} />
      <div className="grid min-w-0 flex-1 grid-cols-1 gap-1 text-secondary">
        <p className="wrap-anywhere">
          <b className="text-primary type-strong">{sender}</b>
          {age !== null && (
            <span className="text-muted">
              {' · '}
              <time dateTime={at}>{age}</time>
            </span>
          )}
        </p>
        <PlainText text={draft.original.body} />
      </div>
    </section>
  )
}

/** What the agent's reply rests on. Neither is shown once it may no longer be true of the text. */
export function EmailReplyLines({ draft }: Props) {
  // The two go by different rules: sources by their own flag, times by whether the reply was
  // edited. An edited reply with the flag still true shows its sources but not its times. A null
  // list ends up as [] like a false condition.
  const sources = (draft.sourcesDescribeSavedReply && draft.sources) || []
  const times = (!draft.edited && draft.offeredTimes) || []
  if (sources.length === 0 && times.length === 0) return null
  return (
    <div className="grid gap-1 text-muted type-caption wrap-anywhere">
      {sources.length > 0 && (
        <p>
          {EMAIL_COPY.sources}{' '}
          {sources.map(({ title, link }, index) => (
            <Fragment key={`${title} ${link}`}>
              {index > 0 && ', '}
              {link === null ? title : <OutsideLink href={link}>{title}</OutsideLink>}
            </Fragment>
          ))}
        </p>
      )}
      {times.length > 0 && <p>{`${EMAIL_COPY.offeredTimes} ${times.map(({ label }) => label).join('; ')}`}</p>}
    </div>
  )
}

/**
 * The choices are listed for reading only and can't be pressed; DraftCard puts a link to Vemra in
 * the foot for this outcome. A null question becomes '', for which PlainText renders nothing.
 */
export function EmailQuestion({ draft: { question, choices } }: Props) {
  return (
    <>
      <PlainText text={question ?? ''} className="type-strong" />
      {choices && choices.length > 0 && (
        <ul className="grid list-disc gap-1 ps-5 text-secondary wrap-anywhere">
          {choices.map((choice) => (
            <li key={choice}>{choice}</li>
          ))}
        </ul>
      )}
    </>
  )
}

/**
 * A next step decides both the bold words and the text after them, and then the reason is not
 * shown. Without one the reason is used, or the stock sentence if it is null or blank. The link's
 * host is written out beside its label, so that its destination can be read before it is opened;
 * without an href only the label remains.
 */
export function EmailSkippedNote({ draft: { nextStep, reason } }: Props) {
  const link = nextStep?.link
  return (
    <div className="grid gap-1 wrap-anywhere">
      <p>
        <b className="type-strong">{nextStep ? EMAIL_COPY.actionElsewhereNote : EMAIL_COPY.skippedNote}</b>{' '}
        {nextStep ? nextStep.label : reason?.trim() || EMAIL_COPY.noReplyExpected}
      </p>
      {link && (
        <p>{link.href ? <OutsideLink href={link.href}>{`${link.label} (${link.host})`}</OutsideLink> : link.label}</p>
      )}
    </div>
  )
}
