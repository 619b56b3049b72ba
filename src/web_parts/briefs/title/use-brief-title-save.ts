import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { describeWriteFailure, mayHaveLanded } from '../../runtime/failures/describe-failure'
import { putBrief } from '../brief-requests'
import type { BriefDraft } from '../saving/use-brief-draft'
import type { BriefVersionFence } from '../saving/use-brief-version-fence'

const SAVE_FAILED = "Couldn't save the title."
const MAYBE_SAVED = 'No answer came. The new title may have been saved.'

type Options = {
  readonly saveUrl: string
  /** Names the save in the log. */
  readonly context: string
  readonly fence: BriefVersionFence
  readonly draft: BriefDraft
}

/** Gives the function that saves a title. It fails with the sentence to show. */
export function useBriefTitleSave({ saveUrl, context, fence, draft }: Options) {
  async function send(title: string) {
    const brief = await putBrief(saveUrl, { title }, 'Unexpected response.')
    // A title is saved without a version check, so its version may include a colleague's text. Adopting that one
    // would let the next save overwrite their text unseen.
    if (brief.contentMarkdown === draft.now().savedContent) fence.adoptVersion(brief.lastEditedAt)
    draft.markRevisionsStale()
  }

  return (title: string): Promise<void> => {
    const begun = beginWork()
    return fence
      .inOrder(() =>
        // Without an answer it may have been saved. Saving the same title again does no harm, and settles that.
        send(title).catch((cause) => {
          if (!mayHaveLanded(cause) || begun.isOver() || begun.isElsewhere()) throw cause
          return send(title)
        }),
      )
      .catch((cause) => {
        throw new Error(describeWriteFailure(SAVE_FAILED, MAYBE_SAVED, cause, { context }), { cause })
      })
  }
}
