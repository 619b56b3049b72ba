/*
 * Draws the box that proposal cards share and tells the parts inside it where they stand.
 * CardLookProvider carries 'chat' or 'panel' down the tree, with 'chat' where nothing sets it.
 * ProposalFrame picks its box and header by that value, and EditProblemLine adds a way out to
 * Vemra when the problem asks for one.
 */
import { type ComponentProps, createContext, useContext } from 'react'
import { OpenInVemra } from '../../../shared/controls/open-in-vemra'
import { Pill } from '../../../shared/controls/pill'
import type { Tone } from '../../../shared/controls/tone-class'
import { cx } from '../../../shared/cx'
import { CHAT_COPY } from '../../chat-copy'
import { CARD_CLASS, cardGround } from '../card-class'
import { useChatCards } from '../chat-cards'
import type { EditProblem } from './answer-problems'

/** Where a proposal is shown. Only the draft panel sets it. */
export const CardLookProvider = createContext<'chat' | 'panel'>('chat')
export const useCardLook = () => useContext(CardLookProvider)

type Props = ComponentProps<'article'> & {
  readonly label: string
  readonly pill: string | null
  readonly tone?: Tone
  /** It doesn't wait for the person. */
  readonly inactive?: boolean
}

export function ProposalFrame({ label, pill, tone = 'gray', inactive = false, children, ...rest }: Props) {
  const inPanel = useCardLook() === 'panel'
  // The panel's box has no ground of its own, so `inactive` changes nothing there.
  const boxClass = inPanel
    ? 'wrap-anywhere flex min-w-0 flex-col gap-4'
    : cx(CARD_CLASS, cardGround(!inactive), 'gap-2.5')
  // className comes after the spread, so one passed in by a caller is lost, while ref, tabIndex
  // and focus handlers get through. The live region stays mounted without a pill, so that a later
  // one can be announced.
  return (
    <article aria-label={label} {...rest} className={cx(boxClass, 'outline-hidden')}>
      <div className="flex min-h-5.5 items-center gap-2">
        {/* The panel's own header names the proposal. */}
        {!inPanel && (
          <p data-tip-cut className="grow truncate text-muted type-caption">
            {label}
          </p>
        )}
        <div aria-live="polite" className="flex shrink-0">
          {pill && <Pill tone={tone}>{pill}</Pill>}
        </div>
      </div>
      {children}
    </article>
  )
}

export function OpenChatInVemra() {
  return (
    <div className="flex">
      <OpenInVemra href={useChatCards().webLink} noLinkTitle={CHAT_COPY.noLink} />
    </div>
  )
}

export function EditProblemLine({ problem }: { readonly problem: EditProblem | null }) {
  if (!problem) return null
  return (
    <>
      <p role="alert" className="text-destructive">
        {problem.message}
      </p>
      {problem.inVemra && <OpenChatInVemra />}
    </>
  )
}
