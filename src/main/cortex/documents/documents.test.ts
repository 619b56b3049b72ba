import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { apiClientFor } from '../../../../stand_in/platform/api-client-for'
import { PEOPLE } from '../../../../stand_in/platform/company/people'
import { drawSlide } from '../../../../stand_in/platform/cortex/files/write-files'
import { CALCULATOR } from '../../../../stand_in/platform/cortex/seed/method-documents'
import { type Platform, startPlatform } from '../../../../stand_in/platform/start-platform'
import { cortexPictureOf } from '../../../bridge/cortex/cortex-picture'
import type { ViewerRequest } from '../../../bridge/cortex/cortex-web-requests'
import { desktopWidgetFrame } from '../../../bridge/widgets/widget-frame-address'
import { createCallsRequests, type RequestsOptions } from '../../backend/api/create-calls-requests'
import { fakeKeptTexts } from '../../backend/fake-kept-texts'
import { type IsStorageAddress, isRecordingLink } from '../../backend/links/is-recording-link'
import { createCortex } from '../create-cortex'
import { fileNameOf, type SaveFile } from './create-cortex-source'
import { isGooglePictureAddress } from './create-cortex-viewer'
import { createWidgetFrames } from './create-widget-frames'

/** The plain platform speaks http, and storage addresses must be https. */
const STORAGE = 'https://storage.example.com'
/**
 * A well-formed address. The refused addresses further down are made from it by changing one part
 * at a time.
 */
const FRAME = `vemra-widget://frame/${CALCULATOR.slug}/${CALCULATOR.widgetId}`

let platform: Platform
// A platform for each test keeps a fault added in one from reaching the next.
beforeEach(async () => {
  platform = await startPlatform({ plain: true })
})
afterEach(() => platform.stop())

/**
 * By default the storage origin is the platform itself. With STORAGE, the answers of `send` name
 * that origin instead, while `toPlatform` leads requests for it back to the platform.
 */
function cortexWith(storageOrigin = platform.backendUrl) {
  const client = apiClientFor(platform, PEOPLE.priya)
  const saveFile = vi.fn<SaveFile>(async () => 'saved')
  const openInBrowser = vi.fn(async () => {})
  const toPlatform: typeof fetch = (url, init) =>
    fetch(String(url).replace(/^https:\/\/[^/]+/, platform.backendUrl), init)
  // The answer is rewritten as JSON text, so an address is found however deep it lies. A string
  // pattern replaces the first match only, so one address per answer is changed.
  const send: typeof client.vemra.send = async (request) =>
    JSON.parse(JSON.stringify(await client.vemra.send(request)).replace(platform.backendUrl, storageOrigin))
  const vemra = { ...client.vemra, send }
  const isStorageAddress: IsStorageAddress = (address) => isRecordingLink(address, storageOrigin, { dev: true })
  // Passes on the wrapped client, so that requests made inside cortex get the rewritten answers
  // too.
  const createRequests = (options: RequestsOptions) =>
    createCallsRequests({ vemra, workspace: client.workspace, ...options })
  const deps = { ...client, vemra, createRequests, vemraOrigin: null, storageOrigin, isStorageAddress }
  const cortex = createCortex({
    ...deps,
    ...{ fetch: toPlatform, saveFile, openInBrowser, unsent: fakeKeptTexts(), onShutdown() {} },
  })
  cortex.setActive(true)

  // Turns the body's bytes into text, which the matchers can search. Other kinds of answer pass
  // unchanged.
  async function view(request: ViewerRequest) {
    const answer = await cortex.viewerRead(request)
    return answer.kind === 'answer' ? { ...answer, body: Buffer.from(answer.body).toString() } : answer
  }
  return { ...cortex, view, saveFile, openInBrowser }
}

test('a pasted picture can be read back, also after the storage failed in passing', async () => {
  const cortex = cortexWith(STORAGE)
  const read = await cortex.document('how-we-work')
  // The calls below run with an upper-case id. If the read fails the id is '', and the
  // expectations after it fail in turn.
  const documentId = (read.status === 'ok' && read.document.documentId?.toUpperCase()) || ''
  expect(await cortex.addPicture({ documentId, bytes: new TextEncoder().encode('GIF89a') })).toEqual({
    status: 'not-a-picture',
  })
  const png = drawSlide(1)
  const added = await cortex.addPicture({ documentId, bytes: new Uint8Array(png) })
  // A picture that was not added gives null here, and `expect.unreachable` then throws, which also
  // narrows the type for the lines below.
  const picture = cortexPictureOf(added.status === 'ok' ? added.src : null) ?? expect.unreachable()

  // The fault hits one storage request. The first read is therefore 'unavailable' and the second
  // succeeds, which shows that a failure is not remembered. A file that does not exist is a
  // different case: 'ok' with a null picture.
  platform.faults.add({ kind: 'drop', path: '/storage', times: 1 })
  expect(await cortex.picture(picture)).toMatchObject({ status: 'unavailable' })
  expect(await cortex.picture(picture)).toEqual({
    status: 'ok',
    picture: `data:image/png;base64,${png.toString('base64')}`,
  })
  expect(await cortex.picture({ ...picture, file: 'missing.png' })).toEqual({ status: 'ok', picture: null })
})

test('the viewer reads files and renderings, and never hands on a redirect or an outside address', async () => {
  const { view } = cortexWith()
  expect(await view({ slug: 'insurance-summary', what: 'source' })).toMatchObject({
    status: 200,
    contentType: 'application/pdf',
    documentId: expect.any(String),
    body: expect.stringMatching(/^%PDF/),
  })
  const sheet = await view({ slug: 'tender-pipeline', what: 'export-sheet', tab: 2 })
  expect(sheet).toMatchObject({ body: expect.stringContaining('"tabNumber":2') })
  // A slide that does not exist is listed under "failed" and does not spoil the pictures of the
  // others.
  const slides = await view({ slug: 'client-presentation', what: 'slide-pictures', slideIds: ['slide-1', 'gone'] })
  expect(slides).toMatchObject({ body: expect.stringMatching(/"slide-1":"data:image\/png;.*"failed":\["gone"]/) })
  expect(await view({ slug: 'nothing', what: 'source' })).toMatchObject({ status: 404 })

  // The same document has no readable source for the viewer but does have an address. In the last
  // line STORAGE is the expected origin and cortexWith rewrites the answers of `send` alone, so an
  // address that comes by the stream still names the platform and is not handed on.
  expect(await view({ slug: 'studio-tour', what: 'source' })).toMatchObject({ status: 415 })
  expect(await view({ slug: 'studio-tour', what: 'source-url' })).toMatchObject({ status: 200 })
  expect(await cortexWith(STORAGE).view({ slug: 'studio-tour', what: 'source-url' })).toMatchObject({ status: 502 })
})

test('an original is saved under its own name, and a video opens only from the storage', async () => {
  const cortex = cortexWith()
  expect(await cortex.downloadOriginal({ slug: 'survey-report-template' })).toEqual({ status: 'saved' })
  // The first argument of the save is the file name, here with its spaces kept.
  expect(cortex.saveFile.mock.lastCall?.[0]).toBe('Survey report template.docx')
  expect(await cortex.downloadOriginal({ slug: 'how-we-work' })).toEqual({ status: 'not-found' })
  expect(await cortex.downloadOriginal({ slug: 'studio-tour' })).toEqual({ status: 'opened' })

  // With STORAGE as the expected origin the video is refused, and the browser must not have been
  // called before that was decided.
  const elsewhere = cortexWith(STORAGE)
  expect(await elsewhere.downloadOriginal({ slug: 'studio-tour' })).toMatchObject({ status: 'unavailable' })
  expect(elsewhere.openInBrowser).not.toHaveBeenCalled()
})

test('only a widget’s own address gets its page, always under the policy and the sandbox', async () => {
  const client = apiClientFor(platform, PEOPLE.priya)
  const { widgetFrame } = createWidgetFrames({
    ...client,
    requests: createCallsRequests(client),
    stream: client.vemra.stream,
  })
  const page = await widgetFrame({
    method: 'GET',
    url: desktopWidgetFrame(CALCULATOR.slug, CALCULATOR.widgetId, 'code'),
  })
  expect(await page.text()).toContain('id="volume"')
  // The pattern is anchored at its end, so the sandbox has to come last and `allow-scripts` has to
  // be its only permission.
  expect(page.headers.get('content-security-policy')).toMatch(/^default-src 'none';.*; sandbox allow-scripts$/)

  // The tails are a bad or overlong version, an extra segment and an empty fragment. The hosts add
  // a port, a user or another name. Among the slugs are an encoded slash and a cut-off escape.
  // 'how-we-work' is a document that exists, so its 404 is about the widget and not about the form
  // of the address.
  const others = [
    ...['?v=AB', `?v=${'a'.repeat(17)}`, '/more', '#'].map((tail) => FRAME + tail),
    ...['//frame:1/', '//me@frame/', '//other/'].map((host) => FRAME.replace('//frame/', host)),
    ...['a%2Fb', '%E0%A4%A', 'how-we-work'].map((slug) => FRAME.replace(CALCULATOR.slug, slug)),
  ]
  for (const url of others) expect((await widgetFrame({ method: 'GET', url })).status, url).toBe(404)
  // The address is the good one, so the method alone causes this 404.
  expect((await widgetFrame({ method: 'POST', url: FRAME })).status).toBe(404)
})

test('file names and picture addresses from outside are made safe', () => {
  // In order: the encoded name wins over the plain one; a broken encoding falls back to the plain
  // one, whatever the case and spacing of the key; folders are cut at both kinds of slash; a
  // leading dot and angle brackets go; a name with nothing left becomes 'document'; and the
  // character that reverses reading direction, which would make an .exe look like a .pdf, is
  // removed.
  const names = [
    [`attachment; filename="r.pdf"; filename*=UTF-8''r%C3%A9sum%C3%A9.pdf`, 'résumé.pdf'],
    [`attachment; FILENAME = plain.txt; filename*=UTF-8''%E0%A4%A`, 'plain.txt'],
    ['attachment; filename="../..\\x.txt"', 'x.txt'],
    ['attachment; filename=".hid<d>en"', 'hidden'],
    ['attachment; filename=".."', 'document'],
    ["attachment; filename*=UTF-8''Offer%E2%80%AEfdp.exe", 'Offerfdp.exe'],
  ] as const
  for (const [header, name] of names) expect(fileNameOf(header)).toBe(name)
  // The first has the wrong scheme, the second only begins with the right host, and the third is
  // no address at all.
  const outside = ['http://lh3.googleusercontent.com/a', 'https://lh3.googleusercontent.com.example.com/a', 'a']
  expect(outside.filter(isGooglePictureAddress)).toEqual([])
})
