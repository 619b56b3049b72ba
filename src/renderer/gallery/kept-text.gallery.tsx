/*
 * Shows the notices for text that couldn't be saved in the usual way, and for uploads that were
 * cut off. A complete base record comes first, and each entry in STATES overrides only the fields
 * that bring up its notice. The actions do nothing, so pressing a button in a notice changes no
 * data.
 */
import { CutOffUploads } from '../frame/cut-off-uploads'
import { LeftBrief } from '../frame/kept-briefs-notice'
import { Specimen } from '../shared/gallery/specimen'
import { KeptTextNotices } from '../shared/kept-text/brief-notice'
import { type KeptText, type KeptTextState, stateOf } from '../shared/kept-text/kept-text-state'

export const TITLE = 'Unsaved text'

const CONTENT = 'Take the train for any journey under eight hours.\n\nBook night trains with a bed.'
/**
 * Starting from stateOf fills in every field the notices may read, so the entries in STATES can
 * stay partial.
 */
const RECORD = { ...stateOf({ kind: 'document', placeId: 'gallery' }, ''), title: 'Travel policy', open: true }
/**
 * The file name doubles as the upload id, so the names must differ.
 */
const FILES = ['Recording plan.pdf', 'Seats.csv'].map((fileName) => ({ uploadId: fileName, fileName, workspaceId: '' }))
/**
 * The last action is async because its caller gets a promise; it resolves to false.
 */
const ACTIONS = { onReload() {}, saveNow() {}, readNewer: async () => false }

/**
 * The samples with text differ only in why, so everything else is fixed here.
 */
const textIn = (why: KeptText['why']) => ({ content: CONTENT, baseContent: '', sent: [], why, since: 0 })

/**
 * Each title is also the React key. The fields are spread over RECORD one level deep, so a text
 * replaces the base text whole, while "Set aside" changes only aside.
 */
const STATES: Readonly<Record<string, Partial<KeptTextState>>> = {
  'Changed somewhere else': { text: textIn('conflict') },
  'Changed somewhere else, nothing typed': { pausedSince: 0 },
  'An old version is open': { replaced: true },
  'The save failed': { text: textIn('failed') },
  'Too long': { text: textIn('too-long') },
  'Set aside': { aside: [{ id: 'one', content: CONTENT }] },
}

/**
 * The samples from STATES pass isNotKept as false. "Not kept" turns it on over the bare RECORD, so
 * that notice comes from the flag alone.
 */
export function Section() {
  return (
    <div className="grid gap-6 lg:grid-cols-2">
      {Object.entries(STATES).map(([title, state]) => (
        <Specimen key={title} title={title}>
          <KeptTextNotices record={{ ...RECORD, ...state }} isNotKept={false} {...ACTIONS} />
        </Specimen>
      ))}
      <Specimen title="Not kept">
        <KeptTextNotices record={RECORD} isNotKept {...ACTIONS} />
      </Specimen>
      <Specimen title="Left unsaved">
        <LeftBrief brief={{ ...RECORD, text: textIn('failed') }} />
      </Specimen>
      <Specimen title="Uploads that were cut off">
        <CutOffUploads files={FILES} dismiss={() => {}} />
      </Specimen>
    </div>
  )
}
