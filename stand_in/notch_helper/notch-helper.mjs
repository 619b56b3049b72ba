#!/usr/bin/env node
// Stands in for the native notch helper: it speaks the protocol and draws nothing. `control-helper.ts` remote-controls it.
import { connect } from 'node:net'
import { createInterface } from 'node:readline'

const { STAND_IN_HELPER_PORT: port, STAND_IN_HELPER_FAULT: fault } = process.env

const say = (message) => console.log(JSON.stringify(message))
/**
 * Without a port the helper runs uncontrolled, and `report` does nothing.
 */
const controller = port ? connect(Number(port), '127.0.0.1') : null
const report = (event) => controller?.write(`${JSON.stringify(event)}\n`)

if (controller) {
  // Losing the controller ends the helper, so none outlives the test that started it.
  controller.on('error', () => process.exit(1)).on('close', () => process.exit(1))
  createInterface(controller).on('line', (line) => {
    const { output, exitCode } = JSON.parse(line)
    if (exitCode !== undefined) process.exit(exitCode)
    // Passed on verbatim, so the controller can also send lines that aren't valid messages.
    console.log(output)
  })
}

function end() {
  // The timer keeps the process alive even after its input has closed.
  if (fault === 'ignores-quit') setInterval(() => {}, 60_000)
  else process.exit(0)
}

createInterface(process.stdin)
  .on('line', (line) => {
    const command = JSON.parse(line)
    report({ command })
    if (command.type === 'quit') end()
    if (command.type === 'window-apps') {
      // Spreading the command echoes its type and other fields in the reply.
      say({ ...command, apps: command.windows.map((window) => ({ window, app: 'Preview' })) })
    }
    if (command.type === 'place' && fault !== 'silent') {
      say({ type: 'placed', ok: fault !== 'no-screen', notch: command.notched })
    }
  })
  .on('close', end)

// Sent before any command, because the controller registers a run on the line that has no command.
report({ pid: process.pid })
if (fault !== 'silent') say({ type: 'ready' })
