/*
 * Shows faces, logos, every icon in five sets and a long markdown sample. Sizes and icon names are
 * read from the constants that define them, so the page follows when those change. The people,
 * guests, picture and markdown are made up here, chosen to cover missing names, missing pictures
 * and several scripts. IconSet draws each icon set the same way and leaves the icon itself to a
 * callback.
 */
import type { ReactNode } from 'react'
import { AgentFace } from '../shared/faces/agent-face'
import { FACE_SIZES, type FaceSize } from '../shared/faces/face-sizes'
import { GuestInitials, PersonStack } from '../shared/faces/guest-stacks'
import { PersonMark } from '../shared/faces/person-mark'
import { Specimen } from '../shared/gallery/specimen'
import { PATHS as AREA_PATHS, AreaIcon } from '../shared/icons/area-icon'
import { PATHS as CALL_PATHS, CallIcon } from '../shared/icons/call-icon'
import { PATHS as CALLS_MOCK_PATHS, CallsMockIcon } from '../shared/icons/calls-mock-icon'
import { PATHS as SETTINGS_PATHS, SettingsIcon } from '../shared/icons/settings-icon'
import { VemraLogo, VemraMark } from '../shared/icons/vemra-logo'
import { PATHS as WEB_PAGE_PATHS, WebPageIcon } from '../shared/icons/web-page-icon'
import { SummaryMarkdown } from '../shared/markdown/summary-markdown'

/**
 * Object.keys gives strings even for numeric keys, so each is turned back into a number before it
 * is used as a size. Whole-number keys come out in ascending order, however the constant lists
 * them.
 */
const SIZES = Object.keys(FACE_SIZES).map((size) => Number(size) as FaceSize)
/**
 * Covers Latin, Cyrillic and Hebrew letters, to show marks made from names outside plain ASCII.
 * Each name is also a React key, so no name may appear twice.
 */
const PEOPLE = ['Mara Olsen', 'Ann Lee', 'Jean Picard', 'Søren Krag', 'Ида Волкова', 'דנה לוי']
/**
 * An inline picture, so the page needs no image file or network. The encoding matters: a bare #
 * would start the URL's fragment and cut the drawing off at its first colour, so #b9c6bd has to
 * become %23b9c6bd.
 */
const PHOTO = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><path fill="#b9c6bd" d="M0 0h40v40H0z"/><path fill="#5d7466" d="M20 9a7 7 0 1 1 0 14 7 7 0 0 1 0-14M4 40a16 14 0 0 1 32 0"/></svg>',
)}`
/**
 * Mixes a name alone, a name with a picture and a guest with no name. GuestInitials is also told
 * that there are 12 in total, which leaves eight people without an entry here.
 */
const GUESTS = [{ name: 'Mara Olsen' }, { name: 'Ann Lee', picture: PHOTO }, { name: null }, { name: 'Jean Picard' }]

/**
 * One text that exercises many kinds of markup, among them nested lists, ticks, a table, a quote,
 * code, bracketed times, both http and https links and an address too long to fit on a narrow
 * line. The lines start at the margin because indentation is part of a template string and has
 * meaning in markdown. Backticks are escaped so that they don't end the string.
 */
const MARKDOWN = `### Weekly planning
The launch moves to **12 March**. Mara asked twice at [4:05], *Jean agreed* at [1:02:09].
Read [the brief](https://vemra.test/brief) or [the old page](http://vemra.test).
The draft is at https://vemra.test/documents/0f3a9c1e7b2d4a58b6c0e9f1a2d3c4b5e6f708192a3b4c5d6e7f8091a2b3c4d5e6f7.

1. Agree on the three promises
2. Write the first screen
   - in English
   - in Danish

- [x] Collect quotes
- [ ] Check every claim

> Nobody reads a page that begins with "we".

| Task | Owner | Due |
|---|---|---|
| Press kit | Ann Lee | Monday |
| Pricing questions | Jean Picard | Thursday |

Run \`npm start\`, then:

\`\`\`js
const launch = new Date('2026-03-12') // A line that is too long for its box scrolls inside it, and the page stays still.
\`\`\`

---
![The harbour](https://vemra.test/harbour.png)`

/**
 * Name is inferred from the object's keys, so the result keeps the exact icon names where
 * Object.keys alone would give string[]. The cast is right as long as the object has no keys
 * beyond its type.
 */
const namesOf = <Name extends string>(paths: Record<Name, unknown>) => Object.keys(paths) as Name[] // Keys of a constant.

export const TITLE = 'Faces, icons and markdown'

/**
 * The five icon modules each export their drawings as PATHS, which is why the imports rename them.
 * Every set must be paired with the component from its own module, and the shared type parameter
 * of IconSet lets the compiler check that.
 */
export function Section() {
  return (
    <div className="grid grid-cols-1 gap-8">
      <Specimen title="Logo and mark">
        <VemraLogo size="md" />
        <VemraLogo size="sm" />
        <VemraLogo size="xs" />
        <VemraMark />
        <VemraMark small />
      </Specimen>
      <Specimen title="Faces by their size in pixels: people, then agents">
        {SIZES.map((size) => (
          <figure key={size} className="grid grid-rows-[repeat(4,3.25rem)] place-items-center gap-2">
            <PersonMark name="Ann Lee" size={size} ring={false} />
            <PersonMark name="Ann Lee" picture={PHOTO} size={size} ring={false} />
            <AgentFace face={{ name: 'Research agent', picture: null }} size={size} />
            <AgentFace face={{ name: 'Research agent', picture: PHOTO }} size={size} />
            <figcaption className="text-muted type-caption">{size}</figcaption>
          </figure>
        ))}
      </Specimen>
      <Specimen title="Tones">
        {PEOPLE.map((name) => (
          <PersonMark key={name} name={name} size={32} ring={false} />
        ))}
        <PersonMark name={null} size={32} ring={false} />
      </Specimen>
      <Specimen title="Guests">
        <GuestInitials guests={GUESTS} total={12} />
        <PersonStack guests={GUESTS} />
        <PersonStack guests={GUESTS} size={36} />
      </Specimen>
      <Specimen title="Markdown">
        <div className="grid max-w-[68ch]">
          <SummaryMarkdown
            links
            renderMoment={(moment) => <span className="tone-blue rounded-tick px-1">{moment}</span>}
          >
            {MARKDOWN}
          </SummaryMarkdown>
        </div>
      </Specimen>
      <IconSet title="Icons: areas" names={namesOf(AREA_PATHS)} renderIcon={(area) => <AreaIcon area={area} />} />
      <IconSet
        title="Icons: common"
        names={namesOf(CALL_PATHS)}
        renderIcon={(name) => <CallIcon name={name} className="size-4" />}
      />
      <IconSet
        title="Icons: call page"
        names={namesOf(CALLS_MOCK_PATHS)}
        renderIcon={(name) => <CallsMockIcon name={name} className="size-4" />}
      />
      <IconSet
        title="Icons: settings"
        names={namesOf(SETTINGS_PATHS)}
        renderIcon={(name) => <SettingsIcon name={name} size={16} />}
      />
      <IconSet
        title="Icons: web pages"
        names={namesOf(WEB_PAGE_PATHS)}
        renderIcon={(page) => <WebPageIcon page={page} size={18} />}
      />
    </div>
  )
}

/**
 * Name ties the list to the callback: the callback has to accept the names that are in the list.
 */
type IconSetProps<Name> = {
  readonly title: string
  readonly names: readonly Name[]
  /**
   * A callback and not a component, because the icon components differ in their props: one takes
   * area, another page, the others name, and some a size where others take a class.
   */
  readonly renderIcon: (name: Name) => ReactNode
}

/**
 * The name serves as React key and caption, so what is printed under an icon is what the code has
 * to pass to get it.
 */
function IconSet<Name extends string>({ title, names, renderIcon }: IconSetProps<Name>) {
  return (
    <Specimen title={title}>
      <ul className="flex flex-wrap gap-4 text-secondary">
        {names.map((name) => (
          <li key={name} className="grid w-24 justify-items-center gap-2">
            {renderIcon(name)}
            <span className="type-caption">{name}</span>
          </li>
        ))}
      </ul>
    </Specimen>
  )
}
