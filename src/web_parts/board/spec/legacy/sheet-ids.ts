import { googleDriveFileIdFromUrl } from '../../../reader/google/google-file-id'
import { isRecord } from '../../contract/bound-answer'
import { ownEntry } from '../../contract/surface-spec'
import { sourceEntryOf } from '../../data/registry/source-registry'

/** A read whose params may hold a sheet's link where its id belongs: agents paste both. */
export function readWithSheetIds<Read>(read: Read): Read {
  if (!isRecord(read) || typeof read.source !== 'string' || !isRecord(read.params)) return read
  const { params } = read
  const ids = sheetParamsOfSource(read.source).flatMap((param) => {
    const value = ownEntry(params, param)
    const id = typeof value === 'string' ? sheetIdFromLink(value) : null
    return id ? [[param, id] as const] : []
  })
  return ids.length > 0 ? { ...read, params: { ...params, ...Object.fromEntries(ids) } } : read
}

/** Nothing for a text that is no link, and for a link to a document, a presentation or a folder. */
function sheetIdFromLink(text: string): string | null {
  const link = text.trim()
  return /\/(?:document|presentation|folders)\//.test(link) ? null : googleDriveFileIdFromUrl(link)
}

function sheetParamsOfSource(source: string): readonly string[] {
  const params = sourceEntryOf(source)?.workspaceBoundParams ?? []
  return params.flatMap((param) =>
    param.kind === 'connector_account' && param.connectorType === 'google_sheets' ? [param.param] : [],
  )
}
