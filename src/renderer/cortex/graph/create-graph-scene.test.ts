/*
 * Runs the graph scene without a browser: fake drawing contexts count the paints, and a fake clock
 * and frame request let a test decide how many frames pass. `setUp` gives the scene a size and a
 * paint state, without which it paints nothing. The tests then call the scene, `run` its frames,
 * and look at the paints, the last zoom or the node that is hit.
 */
import { expect, test } from 'vitest'
import { SAMPLE_TREE } from '../tree/sample-tree'
import { ZOOM_RANGE } from './create-graph-camera'
import { createGraphScene } from './create-graph-scene'
import { cortexGraphData, focusOf, indexGraph } from './graph-data'

const graph = cortexGraphData(SAMPLE_TREE, 'Tidewell', 'Clients')
/**
 * The middle of the 800 by 600 box from `setUp`, where `centreOn` puts a node.
 */
const CENTRE = { x: 400, y: 300 }
const look = { tones: [], ink: '', ground: '', match: '', font: '' }
/**
 * `setPaintState` compares `look` and `matches` by identity. Spreading this object keeps both, so
 * a test can change the focus alone.
 */
const AT_REST = { look, focus: null, focusKind: null, selected: null, matches: new Set<string>() }

/** A drawing context that only counts how often it was painted afresh. */
function countingContext() {
  const counts = { paints: 0 }
  // The scene clears a canvas once per paint, so counting `clearRect` counts the paints.
  const known = { canvas: {}, clearRect: () => counts.paints++, measureText: () => ({ width: 40 }) }
  const context = new Proxy(known, { get: (target, name) => Reflect.get(target, name) ?? (() => {}) })
  return { counts, context: context as unknown as CanvasRenderingContext2D } // It answers every call.
}

function setUp({ reducedMotion = false } = {}) {
  const [whole, lit] = [countingContext(), countingContext()]
  const seen = { zoom: 0, time: 0 }
  let pending: (() => void) | null = null
  const scene = createGraphScene(graph, {
    whole: whole.context,
    lit: lit.context,
    now: () => seen.time++, // Work takes time, so the warm-up doesn't fit into one frame.
    requestFrame(onFrame) {
      pending = onFrame
      // Has to be a function: the scene takes a filled `cancelFrame` as the sign that a frame is
      // already requested.
      return () => {}
    },
    pixelRatio: () => 1,
    reducedMotion: () => reducedMotion,
    onZoom: (zoom) => Object.assign(seen, { zoom }),
    onReady() {},
  })
  /** Runs frames until the scene asks for no more. */
  function run(limit = 1_000) {
    for (let count = 0; pending && count < limit; count++) {
      const onFrame = pending
      // Emptied before the call, because the frame may request the next one while it runs.
      pending = null
      seen.time += 16
      onFrame()
    }
    return pending === null ? 'still' : 'moving'
  }
  scene.resize({ width: 800, height: 600 })
  scene.setPaintState(AT_REST)
  return { scene, run, seen, whole: whole.counts, lit: lit.counts }
}

test('warms up unseen over several frames, then moves, then stops asking for frames', () => {
  const { run, whole } = setUp()
  // Each reading of the clock adds 1 ms, so a 10 ms share holds 10 ticks and the 120 warm-up ticks
  // take 12 frames. After 3 of them nothing has been painted.
  expect([run(3), whole.paints]).toEqual(['moving', 0])
  expect(run()).toBe('still')
  expect(whole.paints).toBeGreaterThan(100)
})

test('under reduced motion each change is one picture', () => {
  const { scene, run, whole } = setUp({ reducedMotion: true })
  // The empty first change stands for the opening picture, so four changes make four paints.
  for (const change of [() => {}, scene.rearrange, () => scene.centreOn('Plan'), scene.fit]) {
    change()
    run()
  }
  expect(whole.paints).toBe(4)
})

test('a hover repaints only the lit layer', () => {
  const { scene, run, whole, lit } = setUp({ reducedMotion: true })
  run()
  scene.setPaintState({ ...AT_REST, focus: focusOf(indexGraph(graph), 'Plan'), focusKind: 'document' })
  run()
  // The opening picture paints both layers once, and the hover adds one paint of the lit layer.
  expect([whole.paints, lit.paints]).toEqual([1, 2])
})

test('a chosen node comes to the centre, where it is hit unless it is hidden', () => {
  const { scene, run } = setUp()
  run()
  scene.centreOn('Plan')
  run()
  expect(scene.nodeAt(CENTRE)?.id).toBe('Plan')
  // The filter replaces the shown nodes at once, so the hit test needs no frame in between.
  scene.setFilter({ groups: false, documents: true })
  expect(scene.nodeAt(CENTRE)).toBeNull()
})

test('the zoom stays within its range, and the settling layout does not take the camera back', () => {
  const { scene, run, seen } = setUp()
  // The warm-up ends after 12 of these frames, which leaves the layout still moving when the
  // presses begin.
  run(30)
  // No frame runs between presses, so each builds on the camera's destination, which is held at 6.
  // If the layout fitted the graph again on cooling, the zoom would end at 1.6 or less.
  for (let press = 0; press < 50; press++) scene.zoomBy(1.4)
  run()
  expect(seen.zoom).toBe(ZOOM_RANGE.max)
})

test.each([
  ['#workspace', true],
  ['Handbook', false],
])('after a drag and a rearrange, %s stays where it was dropped: %s', (id, stays) => {
  const { scene, run } = setUp({ reducedMotion: true })
  run()
  // Under reduced motion the camera jumps, so the node can be hit without running a frame.
  scene.centreOn(id)
  const node = scene.nodeAt(CENTRE)
  if (!node) throw new Error('Nothing was hit')
  scene.drag(node, { x: 10, y: 10 })
  const droppedAt = node.x
  scene.drop(node)
  // The shake skips a node with a fixed place. The workspace keeps its place when dropped;
  // Handbook is released and thrown about.
  scene.rearrange()
  run()
  expect(node.x === droppedAt).toBe(stays)
})
