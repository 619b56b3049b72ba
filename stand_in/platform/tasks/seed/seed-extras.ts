/*
 * Gives seeded tasks what is kept outside the task itself: comments, reactions, attachments,
 * followers, links and repeat rules. Tasks are found by the start of their title, and a seed whose
 * task isn't there is skipped. Files go into the task storage under the same paths that the
 * comment and the attachment then name. It needs the task store filled beforehand, and it writes
 * to the extras store it is given.
 */
import { HOUR_MS } from '../../../../src/bridge/time/time-units'
import { PEOPLE, type Person } from '../../company/people'
import { stableId } from '../../company/stable-id'
import type { PlatformState } from '../../state'
import { drawSharedScreen } from '../../storage/draw-shared-screen'
import type { Comment, ExtrasStore, Link } from '../conversation/extras-model'
import { taskFiles } from '../conversation/task-storage'
import type { StoredTask } from '../task-model'
import { taskStore } from '../task-store'
import { seedLaunchLinks } from './seed-launch-plan'

const { maren, noor, idris, lucia, tomasz, elena } = PEOPLE

/**
 * Plain ASCII, so its length in characters is also its size in bytes, as the attachment below
 * relies on.
 */
const MEASUREMENTS = 'seat,delay_ms,level_db\n14-20,93,-9.5\n15-22,95,-7.8\n16-21,96,-8.9\n'

const mention = ({ id, name }: Person) => `[@${name}](mention:${id})`
const by = ({ id }: Person) => ({ authorUserId: id })

/** Gives the first task of "Main hall" a conversation, files, links and followers. */
export function seedExtras(state: PlatformState, { of, links }: ExtrasStore) {
  const tasks = [...taskStore(state).tasks.values()]
  // Takes the first match in the order of the store, which matters where several lists hold the
  // same tasks.
  const titled = (start: string) => tasks.find(({ title }) => title.startsWith(start))
  const seededWith = (task: StoredTask | undefined, seed: (task: StoredTask) => void) => task && seed(task)

  // The id comes from the hour and the text, so two comments with both alike would collide.
  // Without a parent the comment starts a thread of its own.
  function comment(hoursAgo: number, author: Partial<Comment>, body: string, parent?: Comment): Comment {
    const createdAt = new Date(state.startedAt - hoursAgo * HOUR_MS).toISOString()
    return { ...author, id: stableId('comment', `${hoursAgo}/${body}`), body, createdAt, replyToCommentId: parent?.id }
  }

  seededWith(titled('Find the late echo'), (echo) => {
    // The path begins with the id of the task. The picture's path must stay the same in the
    // storage and in the comment's image address, or the image can't be found.
    const picture = `${echo.id}/${stableId('comment-picture', echo.id)}.png`
    const sheet = `${echo.id}/${stableId('attachment', echo.id)}`
    taskFiles(state).set(picture, { bytes: drawSharedScreen([], 1), mimeType: 'image/png' })
    taskFiles(state).set(sheet, { bytes: Buffer.from(MEASUREMENTS), mimeType: 'text/csv' })

    // Found by name; without such an agent the comment simply has no agent as its author.
    const survey = { authorAgentId: state.company.agents.find(({ name }) => name === 'Survey')?.id }
    const imported = { sourceAuthor: { label: 'Sunniva Lie' }, externalSource: 'email' }
    // This comment and the next two have names because replies, the pin and the reactions refer to
    // them. In the array below, the comments run from the oldest, 90 hours back, to the newest, 3
    // hours back.
    const access = comment(70, by(noor), 'The hall is ours on weekdays from 7 to 10. Ask for Odd at the stage door.')
    const found = comment(
      48,
      by(tomasz),
      `It is strongest at seat 15-22. ${mention(lucia)}, does the model show it?\n![image](/api/attachments/images/task/${picture})`,
    )
    const plan = comment(3, by(maren), `Good work. ${mention(elena)}, can the balcony front lean back a little?`)
    // biome-ignore format: one comment per line
    const comments = [
      comment(90, imported, 'Two subscribers wrote again after Thursday’s concert. Both sat in row 15.'),
      access,
      found,
      comment(46, by(lucia), 'Not yet. The balcony edge is missing, I’ll add it today.', found),
      comment(27, by(idris), 'With the edge in, the model gives 94 ms. That’s our echo.', found),
      comment(22, survey, 'I compared 24 seats. The late arrival is over the limit in 7 of them: https://models.tidewell.example.com/harbour-hall.'),
      comment(8, { originKind: 'automation' }, 'This task is due today.'),
      plan,
    ]
    const reaction = ({ id: commentId }: Comment, emoji: string, { id }: Person) => ({ commentId, emoji, userId: id })
    const extras = of(echo)
    extras.comments = comments
    extras.pinnedId = access.id
    extras.reactions = [reaction(found, '👍', maren), reaction(found, '👍', idris), reaction(plan, '👀', elena)]
    extras.attachments = [
      {
        id: stableId('attachment', 'sheet'),
        kind: 'file',
        fileName: 'Rows 14 to 16.csv',
        sizeBytes: MEASUREMENTS.length,
        path: sheet,
      },
      { id: stableId('attachment', 'link'), kind: 'url', url: 'https://harbour-hall.example.com/seating' },
    ]
    extras.followers.add(idris.id).add(noor.id)

    function link(linkType: Link['linkType'], { id: targetIssueId }: StoredTask) {
      // The id rests on the target alone, so a second link to the same task would replace the
      // first in the map.
      const id = stableId('task-link', targetIssueId)
      links.set(id, { id, linkType, sourceIssueId: echo.id, targetIssueId })
    }
    // The echo task is always the source, so it is the one that blocks the other.
    seededWith(titled('Sketch two shapes'), (shapes) => link('blocks', shapes))
    // Only Daniel sees this list.
    seededWith(
      tasks.find(({ list }) => list.name === 'Invoices'),
      (invoice) => link('related', invoice),
    )
  })

  // Stands outside the block above, so these links are made even when the echo task isn't there.
  seedLaunchLinks(taskStore(state), { of, links })

  seededWith(titled('Check the ventilation noise'), (task) => {
    // An interval of 3 with a monthly rule means every third month. The page of recurring tasks
    // reads its rule from here.
    of(task).repeat = { freq: 'monthly', interval: 3 }
  })

  seededWith(titled('Calibrate the sound level'), (task) => {
    of(task).repeat = { freq: 'weekly', interval: 1 }
  })

  seededWith(titled('Ask whether the organ'), (task) => {
    // Without the option the task gets an empty conversation.
    const count = state.options.comments ?? 0
    // The oldest comes first: with a count of 3, "Pipe 1" is 3 hours old and "Pipe 3" is 1 hour
    // old. Lucia and Idris take turns, and Lucia begins.
    of(task).comments = Array.from({ length: count }, (_, at) =>
      comment(count - at, by(at % 2 ? idris : lucia), `Pipe ${at + 1} is measured, ${mention(maren)}.`),
    )
  })
}
