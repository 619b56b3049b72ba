/**
 * The page's own work for one action: its handlers and render, then the next frame's callbacks, layout and paint. The
 * wait for that frame is left out, or every figure would be one frame long.
 */
export const WORK_OF = `async (action) => {
  const frame = () => new Promise(requestAnimationFrame)
  const task = () => new Promise((resolve) => scheduler.postTask(resolve))
  await frame()
  await task()
  const frameStart = frame().then(() => performance.now())
  const startedAt = performance.now()
  action()
  await task()
  const handledAt = performance.now()
  const frameStartedAt = await frameStart
  await task()
  return performance.now() - startedAt - Math.max(0, frameStartedAt - handledAt)
}`
