/*
 * Supplies one small, complete widget with fixed ids and times, without saved state or a data
 * source.
 */
import type { WidgetView } from '../src/bridge/cortex/cortex-widget'

export const SAMPLE_WIDGET: WidgetView = {
  id: '11111111-1111-4111-8111-111111111111',
  documentId: '22222222-2222-4222-8222-222222222222',
  html: '<p>Hello</p>',
  css: 'p {}',
  js: '',
  source: 'ai',
  generatedAt: '2026-03-05T12:00:00Z',
  hasState: false,
  title: 'Greeting',
  prompt: 'Say hello',
  dataSource: null,
  snapshotAt: '2026-03-05T12:00:00Z',
}
