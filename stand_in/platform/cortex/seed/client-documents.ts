/*
 * Makes the outline of one client's papers: surveys, design, meetings, and the brief, proposal and
 * contract beside them. The client's name picks a project, whose room, complaint, remedy and two
 * times are set into fixed sentences. Because every paper draws on the same project, the report,
 * the table and the brief agree on their figures. Nothing is stored here; the caller gets plain
 * entries.
 */
import { doc, type Entry, folder } from './outline'

/**
 * Only what the texts mention is asked for, so a fuller client record fits as well.
 */
type Client = { readonly name: string; readonly city: string; readonly contact: { readonly name: string } }

/** The room, what is wrong with it, the remedy, and its reverberation time in seconds: measured and aimed for. */
type Project = readonly [room: string, complaint: string, remedy: string, measured: number, target: number]

/**
 * The keys have to match the client's name exactly, or the client silently gets the usual project.
 * The phrases land in the middle of sentences, such as “confirm that …” and “we recommend …”, so
 * they start in lower case and have no full stop. A target may lie above the measured time, as in
 * the Harbour Hall, where 1.6 is to become 2.0.
 */
const PROJECTS: Readonly<Record<string, Project>> = {
  'Harbour Hall': ['main hall', 'the orchestra cannot hear itself', 'a movable stage canopy', 1.6, 2.0],
  'Ostrava Conservatory': ['recital room', 'practice rooms leak into it', 'floating floors and double doors', 1.7, 1.3],
  'Alameda School': ['dining hall', 'teachers have to shout', 'wood wool ceiling panels', 2.4, 0.8],
  'Kiyose Library': ['reading room', 'footsteps carry to every desk', 'cork flooring and felt baffles', 1.5, 0.7],
  'Larkfield Hospital': ['night ward', 'alarms keep patients awake', 'washable ceiling absorbers', 1.2, 0.5],
  'Sundial Hotels': ['restaurant', 'guests cannot talk at dinner', 'acoustic plaster on the vaults', 1.9, 0.9],
  'Grain Street Offices': ['open office', 'every call is overheard', 'screens and six phone booths', 1.1, 0.5],
  'Museum of Tides': ['wave gallery', 'exhibits drown each other out', 'banners and focused speakers', 3.1, 1.4],
}
/**
 * Clients that fall back to this share a room, and so the titles of their survey and design
 * papers. Papers titled by the client's name still differ.
 */
const USUAL_PROJECT: Project = ['main room', 'speech is hard to follow', 'ceiling absorbers', 1.8, 0.9]

/** Every project leaves the same papers behind, each about its own room. */
export function clientDocuments({ name, city, contact }: Client): Entry[] {
  const [room, complaint, remedy, measured, target] = PROJECTS[name] ?? USUAL_PROJECT
  // Only titles use the capital, as in “Main hall survey report”; sentences keep the room in lower
  // case.
  const roomTitle = room.charAt(0).toUpperCase() + room.slice(1)
  // One fixed decimal keeps a target of 2 written as “2.0”, in line with the other figures.
  const seconds = (value: number) => value.toFixed(1)
  // Each band is a share of the project's single time. The share at 500 Hz is 1, so that row
  // repeats the figures in the report's first sentence.
  const bands = [
    ['125 Hz', 1.2],
    ['500 Hz', 1],
    ['2 kHz', 0.9],
    ['4 kHz', 0.7],
  ] as const
  // For the Harbour Hall, 125 Hz gives 1.6 × 1.2 = 1.92 and 2.0 × 1.2 = 2.4, written as “1.9” and
  // “2.4”. The report's table and the CSV file are both made from these rows, so a new band shows
  // up in both.
  const rows = bands.map(([band, share]) => [band, seconds(measured * share), seconds(target * share)])

  return [
    folder('Surveys', [
      doc(
        `${roomTitle} survey report`,
        `The reverberation time of the ${room} at ${name} is ${seconds(measured)} seconds, against a target of ${seconds(target)} seconds.

## Method

We measured the empty room with two source positions and eight microphone positions.

## Results

| Band | Measured (s) | Target (s) |
| --- | --- | --- |
${rows.map((row) => `| ${row.join(' | ')} |`).join('\n')}

## What it means

The figures confirm that ${complaint}.`,
      ),
      doc(`${roomTitle} measurements.csv`, ['Band,Measured,Target', ...rows.map((row) => row.join(','))].join('\n')),
      doc(`${roomTitle} microphone positions.png`, `The plan of the ${room}, with eight positions marked.`),
    ]),
    folder('Design', [
      doc(
        `${roomTitle} design note`,
        `For the ${room} at ${name} we recommend ${remedy}.

## Why

It reaches the target without changing how the room looks, and can be fitted in two weeks.

## Still open

- The architect's choice of colour
- The fire rating of the samples`,
      ),
      doc(`${roomTitle} drawings.pdf`, `Plans and sections of the ${room}, showing ${remedy}.`),
    ]),
    folder('Meetings', [
      doc(`${name} kick-off notes`, `${contact.name} showed us the ${room}. We agreed on a survey within a month.`),
      doc(`${name} design review`, `${contact.name} heard the ${room} before and after, and chose ${remedy}.`),
    ]),
    doc(
      `${name} project brief`,
      `${name} in ${city} asked us to look at its ${room}, where ${complaint}.

## Goal

Bring the reverberation time to ${seconds(target)} seconds.

## Contact

${contact.name} decides for ${name}.`,
    ),
    doc(`${name} fee proposal.docx`, `Survey, design and one check after the work, for the ${room} in ${city}.`),
    doc(`${name} contract.pdf`, `Signed by ${contact.name} for ${name}, and by Maren Solberg for Tidewell.`),
  ]
}
