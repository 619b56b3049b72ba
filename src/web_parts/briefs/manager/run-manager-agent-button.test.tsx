/*
 * Drives the button as a person would, by its visible names, through two paths: a start that the
 * app refuses, and a finished check whose findings are shown. The second replaces the requests but
 * keeps the real confirmation.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { WebPartRoot } from '../../kit/web-part-root'
import { RunManagerAgentButton } from './run-manager-agent-button'

/**
 * `findByRole` waits for the button, so a step can follow one that renders later.
 */
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }))

test('in the app a check is refused, and says where it is made', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Without `overrides` the click runs the component's own start request, so its failure sentence
  // is tested too.
  fakeBridge()
  render(<RunManagerAgentButton spaceId="s" agentId="a" />)
  await press('Run Manager Agent')
  await screen.findByText("Couldn't start the check. This change is made in Vemra on the web.")
})

test('showing the findings of a check asks before it drops unsaved text', async () => {
  fakeBridge()
  const onReload = vi.fn()
  window.addEventListener('vemra:web-reload', onReload)
  onTestFinished(() => window.removeEventListener('vemra:web-reload', onReload))
  // The start is accepted and the first look at the run finds it finished with one finding, which
  // gives the singular sentence below.
  const overrides = {
    dispatcher: async () => ({ ok: true, status: 202 }),
    fetcher: async () => ({ id: 'r', source: 'manual', status: 'succeeded', findingsEmitted: 1 }),
  }
  render(
    <WebPartRoot>
      <RunManagerAgentButton spaceId="s" agentId="a" editorDirty overrides={overrides} />
    </WebPartRoot>,
  )
  await press('Run Manager Agent')
  await screen.findByText('Added 1 recent finding to your Brief.')
  await press('Show updates')
  await press('Cancel')
  // Cancelling must leave the page alone. The second round shows that the question comes again and
  // that agreeing reloads once.
  expect(onReload).not.toHaveBeenCalled()
  await press('Show updates')
  await press('Reload')
  expect(onReload).toHaveBeenCalledOnce()
})
