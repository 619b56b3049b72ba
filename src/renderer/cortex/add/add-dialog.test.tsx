/*
 * Drives the add dialog through its buttons, keys and drops, against a fake bridge that holds each
 * request until the test answers it. `openOn` goes from the menu to the choice of a destination,
 * and `openIntake` one step further, to files and links. Because answers come by hand, a test can
 * look at the dialog in the middle of a write, let uploads finish in any order, or take the dialog
 * away first. The parent's callbacks are mocks, so `onClose` closes nothing here: a test that
 * needs the dialog gone calls `unmount`.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { describe, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { CORTEX_COPY } from '../cortex-copy'
import { folder, SAMPLE_TREE } from '../tree/sample-tree'
import { AddDialog } from './add-dialog'

const click = (name: string) => userEvent.click(screen.getByRole('button', { name }))
const checkedRow = () => screen.queryByRole('radio', { checked: true })?.textContent
/**
 * In document order, and an empty array when there are none, so one comparison also proves that no
 * other alert is shown.
 */
const alerts = () => screen.queryAllByRole('alert').map(({ textContent }) => textContent)

async function openOn(option: string, seedName = 'Handbook') {
  const bridge = fakeBridge()
  const reports = {
    onClose: vi.fn(),
    onAdded: vi.fn(),
    onChanged: vi.fn(),
    onDocumentCreated: vi.fn(),
    onFolderCreated: vi.fn(),
  }
  const { rerender } = render(<AddDialog seed={folder(seedName)} nodes={SAMPLE_TREE} {...reports} />)
  await click(option)
  // Rendering null removes the dialog but keeps the root, so a test can go on to look for what is
  // told after closing.
  return { bridge, unmount: () => rerender(null), ...reports }
}

describe('the destination', () => {
  test('arrow keys stop on a folder that is too deep without choosing it, and do not wrap', async () => {
    await openOn('New folder')
    await userEvent.keyboard('{ArrowRight}{ArrowDown}{ArrowDown}')
    // The focus has reached "Old" while "Handbook" is still checked. On rows that may be chosen
    // the selection does follow the arrows, as "Company" shows below.
    expect([document.activeElement?.textContent, checkedRow()]).toEqual(['Old', 'Handbook'])
    await userEvent.keyboard('{ArrowLeft}{ArrowUp}{ArrowUp}')
    expect(checkedRow()).toBe('Company')
  })

  test('a folder that is too deep for another folder still takes a document', async () => {
    // The seed itself is refused by the rule for new folders. It stays selected through Back, and
    // counts as soon as the option has no such rule.
    await openOn('New folder', 'Old')
    expect(screen.getByRole('button', { name: 'Continue' })).toHaveProperty('disabled', true)
    await click('Back')
    expect(document.activeElement?.textContent).toBe('New folder')
    await click('New document')
    expect(checkedRow()).toBe('Old')
  })

  test('a selection that is collapsed out of sight is still used, and the dialog waits for the answer', async () => {
    const { bridge, onClose, onDocumentCreated } = await openOn('New document', 'Harbour Hall')
    await click('Collapse Projects')
    await click('Continue')
    // Both keys are pressed while the request is open. Enter must not send a second one and Escape
    // must not close the dialog.
    await userEvent.keyboard('{Enter}{Escape}')
    expect(bridge.requests('cortex.createDocument')).toEqual([[{ place: { agencyClientId: 'Harbour Hall' } }]])
    await bridge.answer('cortex.createDocument', { status: 'not-found' })
    expect([alerts(), onClose.mock.calls]).toEqual([[CORTEX_COPY.destinationGone], []])
    await click('Continue')
    await bridge.answer('cortex.createDocument', { status: 'ok', slug: 'untitled' })
    expect(onDocumentCreated).toHaveBeenCalledWith('untitled')
  })
})

test('a blank folder name is not sent, and a typed one is trimmed', async () => {
  const { bridge } = await openOn('New folder')
  await click('Continue')
  // The first Continue only opened the name form. These blanks stay in the field, so the next
  // typing makes "  Pay ", which goes out as "Pay". The single request at the end shows that the
  // blank name sent nothing.
  await userEvent.keyboard('  {Enter}')
  expect(alerts()).toEqual([CORTEX_COPY.newFolderNameRequired])
  await userEvent.keyboard('Pay {Enter}')
  expect(bridge.requests('cortex.createFolder')).toEqual([[{ place: { folderId: 'Handbook' }, name: 'Pay' }]])
})

describe('files and links', () => {
  const files = (count: number) => Array.from({ length: count }, (_, index) => new File(['text'], `${index}.txt`))

  async function openIntake() {
    const opened = await openOn('File or link')
    await click('Continue')
    const { bridge } = opened
    // Counts the uploads since the start, with those already answered, not the ones that are
    // running.
    const uploadsStarted = (count: number) =>
      waitFor(() => expect(bridge.requests('cortex.uploadFile')).toHaveLength(count))
    async function land(name: string) {
      // Finds the upload by file name, as the order of landing differs from that of starting. The
      // file must have started, or the index is -1.
      const index = bridge.requests('cortex.uploadFile').findIndex(([{ file }]) => file.name === `${name}.txt`)
      await bridge.answer('cortex.uploadFile', { status: 'ok', slug: name }, index)
    }
    return { ...opened, uploadsStarted, land }
  }
  function drop(dropped: readonly File[], uriList = '') {
    const dataTransfer = { files: dropped, getData: () => uriList }
    fireEvent.drop(screen.getByRole('group', { name: CORTEX_COPY.dropLabel }), { dataTransfer })
  }

  test('four files go up at once, and the first in the list opens, not the first to finish', async () => {
    const { uploadsStarted, land, onAdded } = await openIntake()
    drop(files(5))
    await uploadsStarted(4)
    expect(screen.getAllByText(CORTEX_COPY.uploadWaiting)).toHaveLength(1)
    drop(files(1))
    expect(alerts()).toEqual([CORTEX_COPY.uploadBusy])
    await land('2')
    // One landing frees one of the four places, so the fifth file starts.
    await uploadsStarted(5)
    for (const name of ['4', '3', '1', '0']) await land(name)
    expect(onAdded.mock.calls).toEqual([['0']])
  })

  test('only twenty files of an offer are taken, which is told again after the dialog has closed', async () => {
    const { uploadsStarted, land, unmount } = await openIntake()
    drop(files(25))
    expect(screen.getAllByRole('listitem')).toHaveLength(20)
    screen.getByText(CORTEX_COPY.uploadTruncated)
    unmount()
    for (let at = 0; at < 20; at++) {
      // Before file `at` lands, `at` files are done and up to four are running: 4 have started at
      // 0, 19 at 15, and 20 from 16 on.
      await uploadsStarted(Math.min(20, at + 4))
      await land(`${at}`)
    }
    await screen.findByText(CORTEX_COPY.uploadTruncated)
  })

  test('a batch that lands in part stays open, and the tree is read again', async () => {
    const { uploadsStarted, land, onClose, onChanged } = await openIntake()
    drop([...files(1), new File(['text'], 'setup.exe')])
    // The count stays at one because `setup.exe` is refused without a request.
    await uploadsStarted(1)
    await land('0')
    screen.getByRole('button', { name: 'View 0.txt' })
    expect([onClose.mock.calls.length, onChanged.mock.calls.length]).toEqual([0, 1])
  })

  test('a batch that ends after the dialog has closed opens nothing more', async () => {
    const { uploadsStarted, land, unmount, onAdded, onChanged } = await openIntake()
    drop(files(2))
    await uploadsStarted(2)
    await land('1')
    // Opening a finished file early reports it at once. The other one, landing after the dialog is
    // gone, must not report a second slug, but the tree still has to hear of it.
    await click('View 1.txt')
    unmount()
    await land('0')
    expect(onAdded.mock.calls).toEqual([['1']])
    expect(onChanged).toHaveBeenCalled()
  })

  test('a file that fails after the dialog has closed is named', async () => {
    const { bridge, uploadsStarted, unmount } = await openIntake()
    drop(files(1))
    await uploadsStarted(1)
    unmount()
    await bridge.answer('cortex.uploadFile', { status: 'upload-failed' })
    await screen.findByText(`0.txt: ${CORTEX_COPY.uploadStorageError}`)
  })

  test('the consent to a private import goes out with the link it was asked for', async () => {
    const { bridge } = await openIntake()
    // A dropped link comes as a URI list, in which a line that starts with # is a comment and
    // lines end in CRLF.
    drop([], '# comment\r\nhttps://example.com/private\r\n')
    await userEvent.keyboard('{Enter}')
    await bridge.answer('cortex.addLink', { status: 'confirm', message: 'Really?' })
    // Dropped while the question is open. The consent must not pass to this link, so the second
    // request still has the first address.
    drop([], 'https://example.com/other')
    await userEvent.keyboard('{Enter}')
    expect(bridge.requests('cortex.addLink')).toMatchObject([
      [{ url: 'https://example.com/private', privateImportAcknowledged: false }],
      [{ url: 'https://example.com/private', privateImportAcknowledged: true }],
    ])
    await bridge.answer('cortex.addLink', { status: 'unavailable', retryAfterMs: null, mayBeDone: true })
    expect(alerts()).toEqual(['Really?', CORTEX_COPY.linkMayHaveLanded])
    await click('Cancel')
    expect(document.activeElement).toHaveProperty('value', 'https://example.com/private')
  })

  test('a link of another scheme is not sent', async () => {
    const { bridge } = await openIntake()
    await userEvent.type(screen.getByRole('textbox'), 'http://example.com{Enter}')
    expect([alerts(), bridge.requests('cortex.addLink')]).toEqual([[CORTEX_COPY.linkHttps], []])
  })
})
