/*
 * Tests the creative board from payload to screen, on sample data made by the same builder for
 * each audience. The first tests check parsing, addresses and texts as plain functions; the later
 * ones render the board or a part of it and act on it as a user would. Tests that need a special
 * case copy the sample and replace a few fields, so the rest stays a valid board. Stubbed globals
 * and fake timers are undone after each test, which keeps one test's clipboard and clock out of
 * the next.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { chartPointTitle } from './board-chart-data'
import { AdThumb } from './cards/ad-picture'
import { AdReviewProvider, useAdReview } from './cards/ad-review'
import { launchesChartData } from './cards/numbers-section'
import { A2uiTalvrennCreativeBoard } from './page/a2ui-talvrenn-creative-board'
import { readTalvrennBoardAddress } from './page/board-address'
import { AUDIENCES, parseTalvrennCreativeBoardPayload, type ReadyClientBoard, readyClientOf } from './records'
import { generatedWhatsWorking } from './report/weekly-report'
import { type CreativeBoardRequest, creativeBoardPayload } from './sample/creative-board-payload'
import { SAMPLE_BRANDS } from './sample/sample-brands'
import { wowTag } from './wow-tag'

/**
 * The first sample brand is the client that the tests look at unless they ask for another.
 */
const [{ clientId }] = SAMPLE_BRANDS
const payloadOf = (asked: Partial<CreativeBoardRequest> = {}) =>
  creativeBoardPayload(SAMPLE_BRANDS, { clientId, audience: 'exec', ...asked })

/**
 * Throws rather than returning null, so a sample without weeks fails with a clear message and the
 * tests need no null checks.
 */
function clientOf(asked: Partial<CreativeBoardRequest> = {}): ReadyClientBoard {
  const client = readyClientOf(payloadOf(asked))
  if (!client) throw new Error('The sample has no weeks')
  return client
}

const show = (data: unknown) => render(<A2uiTalvrennCreativeBoard title="Brand ads" data={data} source={null} />)

// Runs after a failed test too, which a clean-up at the end of the test body would not.
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test.each(AUDIENCES)('the board for "%s" is read whole', (audience) => {
  const payload = payloadOf({ audience })
  // The trip through JSON stands for the way over the network: it proves that the payload holds
  // nothing that JSON would drop or change, and that parsing loses no field.
  expect(parseTalvrennCreativeBoardPayload(JSON.parse(JSON.stringify(payload)))).toEqual(payload)
})

test('of a damaged list, only the damaged entries are missing, and no figure becomes 0', () => {
  const payload = payloadOf({ audience: 'client' })
  const client = clientOf({ audience: 'client' })
  const [first, second] = client.topAds
  // Four entries, one of which survives. The null goes, the unreadable spend becomes null while
  // its ad stays, the second `first` repeats an id already taken, and the last has an empty id.
  const topAds = [null, { ...first, spend: 'much' }, first, { ...second, adId: '' }]
  const parsed = parseTalvrennCreativeBoardPayload({
    ...payload,
    view: { audience: 'client', client: { ...client, topAds } },
  })
  expect(parsed && readyClientOf(parsed)?.topAds).toEqual([{ ...first, spend: null }])
  // The outer audience now contradicts the view inside, so the whole payload is refused rather
  // than half read.
  expect(parseTalvrennCreativeBoardPayload({ ...payload, audience: 'exec' })).toBeNull()
})

// The sign picks the arrow, and a cost turns the judgement round, so the same rise is good for one
// figure and bad for another. The change of -0.04 rounds to 0.0 and therefore has neither arrow
// nor judgement. Null gives no tag, so both of its fields read undefined.
test.each([
  [12.34, false, '↑12.3%', 'good'],
  [-12.34, false, '↓12.3%', 'bad'],
  [12.34, true, '↑12.3%', 'bad'],
  [-0.04, false, '0.0%', 'neutral'],
  [null, false, undefined, undefined],
])('a change of %s (a cost: %s) reads %s, and is %s', (pct, isCost, text, valence) => {
  const tag = wowTag(pct, isCost)
  expect([tag?.text, tag?.valence]).toEqual([text, valence])
})

// The first case shows the defaults. In the last, `exec` isn't among the audiences allowed, so the
// view falls to `client`, and `w9` isn't a known week, so it reads null.
test.each([
  { search: '', audiences: AUDIENCES, read: ['exec', 'launches', null, 'overall'] },
  { search: 'view=client&list=top&week=w2&makers=zarn', audiences: AUDIENCES, read: ['client', 'top', 'w2', 'zarn'] },
  { search: 'view=exec&week=w9', audiences: ['client'] as const, read: ['client', 'launches', null, 'overall'] },
])('the address "$search"', ({ search, audiences, read }) => {
  const address = readTalvrennBoardAddress(new URLSearchParams(search), audiences, ['w1', 'w2'])
  expect([address.view, address.list, address.week, address.makers]).toEqual(read)
})

test('a chart draws the last weeks, and compares the first of them with the week before', () => {
  const { numbers, weeks } = clientOf()
  const data = launchesChartData(numbers.series, weeks)
  expect([data.labels.length, data.labels.at(-1)]).toEqual([8, 'Mar 2'])
  // Eight weeks are drawn, so the ninth from the end is the one before them. The next line cuts
  // the series to eight, which leaves no such week and has to give null, not 0.
  expect(data.series[0]?.before).toBe(numbers.series.at(-9)?.launched)
  expect(launchesChartData(numbers.series.slice(-8), weeks).series[0]?.before).toBeNull()
  // From 2 to 3 is a rise of 1 on 2, hence 50.0%. The point is the first one drawn, so the
  // comparison can come from `before` alone.
  const two = { labels: ['Mar 2'], series: [{ name: 'ROAS', values: [3], before: 2 }], format: 'roas' } as const
  expect(chartPointTitle(two, 0, 0)).toBe('Mar 2 · ROAS 3.00 · ↑50.0%')
})

// Pins the rounding: 1234.4 becomes $1,234, 3.456 becomes 3.46 and 31.25 becomes 31.3%. In the
// second case the null spend reads "-", and without a lead spender the second sentence is gone.
test('a week without a note is told by its figures', () => {
  const leadSpender = { code: 'HH-1', headline: 'Clap once', shareOfSpendPct: 31.25 }
  expect(generatedWhatsWorking({ leadSpender }, 1234.4, 3.456)).toBe(
    'Spend $1,234 at 3.46 ROAS. HH-1 Clap once led spend at 31.3% of the account.',
  )
  expect(generatedWhatsWorking({ leadSpender: null }, null, 2)).toBe('Spend - at 2.00 ROAS.')
})

test('a given board can only change its list, and says why', () => {
  // The third week of the rail is asked for, so that the board doesn't stand on its latest week
  // and has to show the note about launches.
  show(payloadOf({ week: clientOf().weekRail[2]?.week.start ?? null }))
  const week = screen.getByRole('radio', { checked: true, name: /spend$/ })
  // Tries the keyboard as well as the pointer: the weeks stay visible but are marked as disabled,
  // while the list below can still be switched.
  fireEvent.keyDown(week, { key: 'ArrowDown' })
  expect(
    within(screen.getByRole('radiogroup', { name: 'Week of the report' })).getAllByRole('radio')[0],
  ).toHaveProperty('ariaDisabled', 'true')
  screen.getByText('Launches show for the latest week alone, Mar 2 to 8.')
  fireEvent.click(screen.getByRole('radio', { name: 'Top ads' }))
  screen.getByRole('heading', { name: 'Top ads by spend' })
})

test('while nobody knows who made the ads, the agency isn’t said to have launched nothing', () => {
  const client = clientOf({ audience: 'client' })
  const launches = { ...client.launches, zarnLastWeek: [] }
  // The two boards differ in `makerKnown` alone, with the same empty list, so the missing sentence
  // can have no other cause.
  const view = (makerKnown: boolean) => ({ audience: 'client', client: { ...client, launches, makerKnown } })
  const { unmount } = show({ ...payloadOf({ audience: 'client' }), view: view(true) })
  screen.getByText(/launched nothing/)
  // Without this the first board would still be in the page, and the query for the absent text
  // would find it there.
  unmount()
  show({ ...payloadOf({ audience: 'client' }), view: view(false) })
  expect(screen.queryByText(/launched nothing/)).toBeNull()
})

test('a given board that isn’t complete promises nothing', () => {
  // The payload is handed over once and nothing asks for the rest, so the line must say that weeks
  // are missing and not that they are loading.
  show(payloadOf({ pending: ['weeks_pending'] }))
  screen.getByText('Not everything is here: earlier weeks are missing.')
})

test('the shout-out is copied as it is, and a refusal is told', async () => {
  vi.useFakeTimers()
  // The first write succeeds and the second is refused, so one test covers both messages in turn.
  const writeText = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error('No permission'))
  vi.stubGlobal('navigator', { ...navigator, clipboard: { writeText } })
  const payload = payloadOf({ audience: 'internal' })
  // Spaces at both ends, a tab, a blank line and a Windows line break: trimming or tidying the
  // text on its way to the clipboard would show up here.
  const shoutOut = '  First line\n\n\tSecond  line\r\n'
  // Narrows the type so that `agency` can be reached below, and fails loudly if the sample gives
  // another board.
  if (payload.state !== 'board' || payload.view.audience !== 'internal') throw new Error('Not the internal board')
  show({ ...payload, view: { ...payload.view, agency: { ...payload.view.agency, shoutOut } } })
  // The async `act` waits for the clipboard promise to settle, so the status has changed before it
  // is read.
  const copy = () => act(async () => fireEvent.click(screen.getByRole('button', { name: 'Copy for Slack' })))
  await copy()
  expect([writeText.mock.lastCall, screen.getByRole('status').textContent]).toEqual([[shoutOut], 'Copied'])
  await copy()
  expect(screen.getByRole('status').textContent).toMatch(/^Couldn’t copy/)
  // Ten seconds is well past the reset of the copy status, so the message must be gone.
  act(() => void vi.advanceTimersByTime(10_000))
  expect(screen.getByRole('status').textContent).toBe('')
})

test('a picture that fails gives way to the headline, and another one is tried', () => {
  const ad = { code: 'HH-1', headline: 'Clap once', format: 'Video' }
  const { container, rerender } = render(<AdThumb ad={{ ...ad, thumbnailUrl: 'https://a.example/1.png?v=2' }} />)
  // If no picture were drawn, the event would go to the container, nothing would fall back to the
  // headline, and the next line would fail.
  fireEvent.error(container.querySelector('img') ?? container)
  screen.getByText('Clap once')
  // The new address must clear the earlier failure. Its upper-case ending and the query after it
  // check that a video is still recognised.
  rerender(<AdThumb ad={{ ...ad, thumbnailUrl: 'https://a.example/2.MP4?v=2' }} />)
  const video = container.querySelector('video')
  // The fragment `#t=0.1` asks the browser to start just after the beginning, which gives a still
  // frame without playing the video.
  expect([video?.autoplay, video?.src]).toEqual([false, 'https://a.example/2.MP4?v=2#t=0.1'])
})

/**
 * The hook reads the review context, so this button has to be drawn inside the provider; it opens
 * an ad by id, as the board's own content can.
 */
function Opener({ adId }: { readonly adId: string }) {
  const { open } = useAdReview()
  return (
    <button type="button" onClick={() => open(adId)}>
      Open
    </button>
  )
}

test('an open ad closes when it leaves the board, or when the board is another client’s', () => {
  const board = clientOf()
  const [ad] = board.topAds
  const drawn = (drawnBoard: ReadyClientBoard) => (
    <AdReviewProvider board={drawnBoard}>
      <Opener adId={ad?.adId ?? ''} />
    </AdReviewProvider>
  )
  const { rerender } = render(drawn(board))
  const open = () => fireEvent.click(screen.getByText('Open'))
  open()
  // The same ad with a new spend: the dialog must stay open and show the new figure, which proves
  // that it reads the ad from the current board and not from a copy kept at opening.
  rerender(drawn({ ...board, topAds: board.topAds.map((each) => ({ ...each, spend: 77_777 })) }))
  within(screen.getByRole('dialog')).getByText('$77,777')
  // The ads are unchanged and the client alone differs, so the closing can't come from a missing
  // ad.
  rerender(drawn({ ...board, clientId: 'another' }))
  expect(screen.queryByRole('dialog')).toBeNull()
  open()
  screen.getByRole('dialog')
  // The ad has to be taken out of each of these lists, since it could still be found in one that
  // was left filled.
  const without = {
    topAds: [],
    winningAds: [],
    launches: { ...board.launches, zarnLastWeek: [], allNewWithTraction: [] },
  }
  // Keeps the client id of the render before, so that this time the ad's absence is the one reason
  // to close.
  rerender(drawn({ ...board, ...without, clientId: 'another' }))
  expect(screen.queryByRole('dialog')).toBeNull()
})
