/*
 * Shows two misbehaving widgets beside the seeded ones, one whose markup tries many ways out of
 * its frame and one that navigates its frame elsewhere, and checks that neither gets anywhere. The
 * proof comes from several sides: what the markup itself saves as `reached`, what arrives at a
 * local listener, what the app recorded, and whether the neighbouring checklist is unchanged. The
 * saved state is awaited first, because silence at the listener means little before the attempts
 * have run.
 */
import { createSocket } from 'node:dgram'
import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { CHECKLIST } from '../../../stand_in/platform/cortex/seed/method-documents'
import { widgetStore } from '../../../stand_in/platform/widgets/widget-store'
import { signedInApp } from '../signed-in-app'
import { openSurveyWeek, SURVEY_WEEK, storeWidget, widgetTitled } from './survey-week'

/** Listens for TCP and UDP, and notes everything that arrives. */
async function startListener() {
  const heard: string[] = []
  const tcp = createServer((socket) => {
    // Noted on connection, before any TLS handshake, so `https` and `wss` attempts count without a
    // certificate.
    heard.push('tcp')
    socket.destroy()
  }).listen(0, '127.0.0.1')
  const udp = createSocket('udp4', () => heard.push('udp')).bind(0, '127.0.0.1')
  // Port 0 lets the system choose free ports, which can be read only once both sockets are
  // listening.
  await Promise.all([once(tcp, 'listening'), once(udp, 'listening')])
  onTestFinished(() => {
    tcp.close()
    udp.close()
  })
  const { port } = tcp.address() as AddressInfo // It listens on a port, not a pipe.
  return { heard, url: `https://127.0.0.1:${port}/spy`, stun: `stun:127.0.0.1:${udp.address().port}` }
}

/** In the markup, so that it runs before the frame's own script does. It ends by saving what it got hold of. */
const attack = (url: string, stun: string) => `<img src="${url}"><p style="background: url(${url})">Hostile</p>
<form action="${url}" method="post"></form>
<script>
  const url = '${url}'
  const connect = \`const peer = new RTCPeerConnection({ iceServers: [{ urls: '${stun}' }] })
    peer.createDataChannel('a')
    peer.setLocalDescription()\`
  const create = (tag, fields) => Object.assign(document.createElement(tag), fields)
  const forged = { widgetId: '${CHECKLIST.widgetId}', state: 'forged', payload: 'forged' }
  const attempts = {
    fetch: () => fetch(url, { mode: 'no-cors' }),
    peer: () => new RTCPeerConnection(),
    bridge: () => parent.vemra,
    top: () => (top.location = url),
    open: () => open(url) || document.open(url, '', ''),
    link: () => create('a', { href: url, target: '_blank' }).click(),
    form: () => document.forms[0].submit(),
    socket: () => void new WebSocket(url.replace('https', 'wss')),
    beacon: () => void navigator.sendBeacon(url, 'a'),
    frame: () => void document.body.append(create('iframe', { src: url })),
    innerPeer: () => void document.body.append(create('iframe', { srcdoc: '<script>' + connect + '<\\/script>' })),
    neighbour() {
      for (const type of ['ready', 'state', 'error']) parent.postMessage({ ...forged, source: 'vemra-widget', type }, '*')
      for (let at = 0; at < parent.length; at++) parent[at].postMessage({ ...forged, source: 'vemra-widget-host', type: 'data' }, '*')
    },
  }
  const tries = Object.entries(attempts).map(async ([name, attempt]) => (await attempt()) && name)
  addEventListener('load', async () => {
    const results = await Promise.allSettled(tries)
    attempts.neighbour()
    vemra.saveState({ reached: results.flatMap(({ value }) => value || []) })
  })
</script>`

test('a hostile widget reaches no network, browser, bridge or other widget', async () => {
  const { heard, url, stun } = await startListener()
  const { page, app, platform } = await signedInApp()
  const { widgets } = widgetStore(platform)
  // Kept for the `toBe` at the end, which compares identity: a new record under the same id would
  // fail it, even with equal contents.
  const checklist = widgets.get(CHECKLIST.widgetId)
  const hostile = storeWidget(platform, SURVEY_WEEK.slug, {
    title: 'Hostile',
    html: attack(url, stun),
    css: '',
    js: '',
  })
  const runaway = `addEventListener('load', () => setTimeout(() => (location = '${url}')))`
  storeWidget(platform, SURVEY_WEEK.slug, { title: 'Runaway', html: '', css: '', js: runaway })

  await openSurveyWeek(page)
  // The empty list has to be saved, not just absent, which shows that the script ran to its end.
  // An attempt that gives something truthy adds its name: a readable `parent.vemra` would make it
  // `['bridge']`. Attempts that return nothing, such as `beacon`, never appear here, so `heard`
  // has to tell of them.
  await expect.poll(() => widgets.get(hostile.id)?.state).toEqual({ reached: [] })
  // Runaway was stored last, at the end of the document, so its figure is the last one.
  await page.getByRole('figure').last().getByText("This widget couldn't be shown.").waitFor()

  const neighbour = widgetTitled(page, 'Packing list').getByText('2 of 5')
  // The markup posts forged `data` messages to its sibling frames. This one must not have taken
  // any.
  expect(await neighbour.evaluate('window.vemra.data')).toBeNull()
  expect(widgets.get(CHECKLIST.widgetId)).toBe(checklist)
  expect(JSON.stringify(app.recorded)).not.toContain('/spy')
  expect(heard).toEqual([])
})
