/*
 * Gallery page for text and faces as the web parts draw them. The sample markdown is put together
 * by the bridge's own link writers, so it follows their format, and is then rendered by
 * `ChatMarkdown` with a timestamp renderer. Separate specimens below it show the faces and the
 * message for spent credits.
 */
import { chipMarkdown, dateChipTarget, reminderChipTarget } from '../../bridge/markdown/chip-links'
import { mentionMarkdown } from '../../bridge/markdown/mention-links'
import { pageLinkMarkdown } from '../../bridge/markdown/page-links'
import { PersonMark } from '../../renderer/shared/faces/person-mark'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import { OUT_OF_CREDITS_FEATURE_COPY, OutOfCreditsAwareMessage } from '../runtime/failures/out-of-credits'
import { ChatMarkdown } from './chat-markdown'

const ID = '0f3a9c1e-7b2d-4a58-b6c0-e9f1a2d3c4b5'
/**
 * The place in the list gives the user id, `user-0` to `user-4`, so a new order gives the names
 * other tones.
 */
const PEOPLE = ['Ann Lee', 'Jean Picard', 'Søren Krag', 'Mara Olsen', 'Ида Волкова']

const ANN = mentionMarkdown(ID, 'Ann Lee')
const PAGE = pageLinkMarkdown({ kind: 'cortex', id: ID })
const DAY = chipMarkdown('October 9, 2026', dateChipTarget({ day: '2026-10-09' }))
/**
 * The target holds the moment in UTC. 07:00 UTC is the label's 9:00 AM only in a zone two hours
 * ahead, so a reader elsewhere sees another time than the label.
 */
const REMINDER = chipMarkdown('Oct 10, 2026, 9:00 AM', reminderChipTarget({ chipId: ID, at: '2026-10-10T07:00:00Z' }))

/**
 * The second mention has brackets and asterisks in its name, which could end the link's text or
 * start emphasis if they were not escaped. `[12:34]` is there for `renderTimestamp`, and the
 * picture at the end shows what stands in for an image that isn't loaded.
 */
const TEXT = `# Library hall
${ANN} measures the reading room on ${DAY}, as agreed at [12:34]. The method is in ${PAGE}, and ${mentionMarkdown(ID, 'Søren [guest] *Krag*')} brings the **second microphone**. Send the results by ${REMINDER}, with [the standard](https://vemra.test/standard) attached.

## Reverberation
| Room | Measured by | Volume | Absorption | Reverberation | Intelligibility | Background | Recommendation |
|---|---|---|---|---|---|---|---|
| Reading room | ${ANN} | 1,840 m³ | 212 m² | 1.4 s | 0.52 | 34 dB | Ceiling panels |
| Foyer | ${ANN} | 960 m³ | 71 m² | 2.2 s | 0.41 | 47 dB | Curtains |

![The hall](https://vemra.test/hall.png)`

export const TITLE = 'Text in the web parts'

export function Section() {
  return (
    <div className="grid grid-cols-1 gap-8">
      <Specimen title="Mentions, page links, chips and a wide table">
        <div className="w-full max-w-140">
          <ChatMarkdown renderTimestamp={(moment) => <span className="text-accent tabular-nums">{moment}</span>}>
            {TEXT}
          </ChatMarkdown>
        </div>
      </Specimen>
      <Specimen title="Faces with the tone of their user id">
        {PEOPLE.map((name, at) => (
          <PersonMark key={name} userId={`user-${at}`} name={name} size={30} ring={false} />
        ))}
      </Specimen>
      <Specimen title="Out of credits">
        <p className="text-destructive">
          <OutOfCreditsAwareMessage message={OUT_OF_CREDITS_FEATURE_COPY} />
        </p>
      </Specimen>
    </div>
  )
}
