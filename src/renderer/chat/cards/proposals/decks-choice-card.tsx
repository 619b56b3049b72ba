/*
 * Lets the person pick one of the folders offered for a deck and sends the pick over the bridge.
 * FolderChoice keeps its progress with useCardInput: the folder on its way, the last problem and
 * the staged result. A staged answer replaces the list with ProposalLive, while another answer
 * clears the pending folder so that a new choice can be made. The wrapper around it stays mounted
 * through that swap and can hold the focus.
 */
import { useRef } from 'react'
import type { DecksChoice, StagedCard } from '../../../../bridge/chat/chat-tool-card'
import { Button } from '../../../shared/controls/button'
import { MARKDOWN_LINK_CLASS } from '../../../shared/markdown/markdown-components'
import { useSayAfterLeaving, withSubject } from '../../../shared/navigation/late-notes'
import { useChatCards } from '../chat-cards'
import { useCardInput, useFocusHandover } from '../use-kept-for-card'
import { choiceProblem, type EditProblem, threw } from './answer-problems'
import { EDIT_COPY, PROPOSAL_COPY } from './proposal-copy'
import { EditProblemLine, ProposalFrame } from './proposal-frame'
import { ProposalLive } from './proposal-live'

type Props = { readonly label: string; readonly decks: DecksChoice }
type Choice = {
  /** The id of the folder whose choice is on its way. */
  readonly choosing: string | null
  readonly problem: EditProblem | null
  /**
   * Once set, it stays set: no change made here puts it back to null.
   */
  readonly staged: StagedCard | null
}

/** Asks which folder a deck goes to. The choice stages the deck, and the card turns into that proposal. */
export function DecksChoiceCard(props: Props) {
  const rootRef = useRef<HTMLDivElement>(null)
  // Takes the focus only if it is already inside the card, so somebody typing elsewhere isn't
  // interrupted.
  function keepFocus() {
    if (rootRef.current?.contains(document.activeElement)) rootRef.current.focus()
  }
  return (
    <div ref={rootRef} tabIndex={-1} className="outline-hidden">
      <FolderChoice {...props} onStaged={keepFocus} />
    </div>
  )
}

function FolderChoice({ label, decks, onStaged }: Props & { readonly onStaged: () => void }) {
  const { toolCallId, question, folders } = decks
  const { threadId } = useChatCards()
  const [{ choosing, problem, staged }, change] = useCardInput<Choice>(`decks ${toolCallId}`, {
    choosing: null,
    problem: null,
    staged: null,
  })
  const ref = useFocusHandover(toolCallId)
  const sayAfterLeaving = useSayAfterLeaving()

  async function choose(folderId: string) {
    // aria-disabled alone doesn't stop a click, so this check keeps a second choice from being
    // sent while the first is on its way.
    if (!threadId || choosing) return
    change({ choosing: folderId, problem: null })
    // What the catch handler returns stands in for the answer, so a failed call goes through the
    // same status check as a refusal.
    const answer = await vemra.chat
      .chooseDecksFolder(threadId, toolCallId, folderId)
      .catch(threw('chat.choose_decks_failed'))
    if (answer.status !== 'staged') {
      // There may be no problem to tell; the buttons are freed either way.
      const problem = choiceProblem(answer)
      if (problem) sayAfterLeaving(withSubject(problem.message, question))
      return change({ choosing: null, problem })
    }
    // Has to come before the change below: once the list is gone, the pressed button no longer
    // holds the focus and keepFocus would find nothing to keep.
    onStaged()
    change({ staged: { type: 'proposal', state: 'staged', label, title: answer.title, actionId: answer.actionId } })
  }

  if (staged) return <ProposalLive card={staged} />
  return (
    <ProposalFrame ref={ref} label={label} pill={PROPOSAL_COPY.pending} tone="amber">
      <p dir="auto" className="type-strong">
        {question}
      </p>
      <ul aria-label={question} className="flex flex-col gap-2">
        {folders.map((folder) => (
          <li key={folder.id} className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
            {folder.href ? (
              <a href={folder.href} target="_blank" rel="noreferrer noopener" className={MARKDOWN_LINK_CLASS}>
                {folder.label}
              </a>
            ) : (
              <span>{folder.label}</span>
            )}
            <Button
              variant="secondary"
              size="small"
              aria-label={`${EDIT_COPY.useThisOne}: ${folder.label}`}
              aria-disabled={choosing !== null}
              busy={choosing === folder.id}
              disabledReason={threadId ? null : EDIT_COPY.decksNoChat}
              onClick={() => choose(folder.id)}
            >
              {choosing === folder.id ? EDIT_COPY.saving : EDIT_COPY.useThisOne}
            </Button>
          </li>
        ))}
      </ul>
      <EditProblemLine problem={problem} />
    </ProposalFrame>
  )
}
