/*
 * Puts the app's own request function, two helpers for editing and pictures, and a list of names
 * on `globalThis.testRelay`, where code that a journey evaluates in the page can reach them. Each
 * listener adds its family's name to the list when it is called, so a test can read afterwards
 * which families reported and in what order.
 */
import { editingDocument } from '../../../src/renderer/shared/cortex/cortex-editor-answers'
import { uploadEditorImage } from '../../../src/web_parts/kit/pictures/upload-editor-image'
import { onMirrorSyncNeedsNewer, onSharingNeedsNewer } from '../../../src/web_parts/runtime/relay/document-families'
import { onPaneNeedsNewer } from '../../../src/web_parts/runtime/relay/pane-family'
import { onSearchNeedsNewer } from '../../../src/web_parts/runtime/relay/search-family'
import { onViewerNeedsNewer } from '../../../src/web_parts/runtime/relay/viewer-family'
import { webFetch } from '../../../src/web_parts/runtime/relay/web-fetch'

/** Runs in the app's page, bundled by the journey, so that the app needs no hook for tests. */
const relay = { webFetch, editingDocument, uploadEditorImage, needsNewerHeard: [] as string[] }

onMirrorSyncNeedsNewer(() => relay.needsNewerHeard.push('sync'))
onSharingNeedsNewer(() => relay.needsNewerHeard.push('sharing'))
onViewerNeedsNewer(() => relay.needsNewerHeard.push('viewer'))
onSearchNeedsNewer(() => relay.needsNewerHeard.push('search'))
onPaneNeedsNewer(() => relay.needsNewerHeard.push('panes'))

declare global {
  var testRelay: typeof relay
}
globalThis.testRelay = relay
