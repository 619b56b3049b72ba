import { type KeyboardEvent, useEffect, useId, useState } from 'react'
import { CloseButton } from '../../../renderer/shared/controls/close-button'
import { SegmentedTabs } from '../../../renderer/shared/controls/segmented-tabs'
import * as COPY from '../widget-copy'
import { type InsertAgentRun, type LoadAgentRuns, WidgetAgentOutputTab } from './widget-agent-output-tab'
import { type Generate, type InsertHtml, WidgetDescribeTab, WidgetPasteTab } from './widget-text-tabs'

type WidgetAuthoringPanelProps = {
  readonly onGenerate?: Generate
  readonly onInsert?: InsertHtml
  readonly loadAgentRuns?: LoadAgentRuns
  readonly onInsertAgentRun?: InsertAgentRun
  /** "describe", "paste" or "agent_output". */
  readonly initialTab?: string
  readonly initialPrompt?: string
  readonly onClose: () => void
}

/** Makes a widget from a description, from pasted HTML or from an agent's run. It has a tab for each handler given. */
export function WidgetAuthoringPanel(props: WidgetAuthoringPanelProps) {
  const { onGenerate, onInsert, loadAgentRuns, onInsertAgentRun, initialTab, initialPrompt, onClose } = props
  const id = useId()
  const [chosenId, setChosenId] = useState(initialTab)
  /** Unlike the other two, a paste can't be cancelled, and so holds the panel open. */
  const [isPasting, setIsPasting] = useState(false)

  const tabs = [
    onGenerate && {
      id: 'describe',
      label: COPY.WIDGET_AUTHORING_DESCRIBE_TAB_LABEL,
      panel: <WidgetDescribeTab initialPrompt={initialPrompt} onGenerate={onGenerate} />,
    },
    onInsert && {
      id: 'paste',
      label: COPY.WIDGET_AUTHORING_PASTE_TAB_LABEL,
      panel: <WidgetPasteTab onInsert={onInsert} onPendingChange={setIsPasting} />,
    },
    loadAgentRuns &&
      onInsertAgentRun && {
        id: 'agent_output',
        label: COPY.WIDGET_AUTHORING_AGENT_TAB_LABEL,
        panel: <WidgetAgentOutputTab loadRuns={loadAgentRuns} onInsert={onInsertAgentRun} />,
      },
  ].filter((tab) => tab !== undefined)
  const activeId = (tabs.find((tab) => tab.id === chosenId) ?? tabs[0])?.id ?? 'paste'
  const tabDomId = (tabId: string) => `${id}-${tabId}-tab`
  const panelDomId = (tabId: string) => `${id}-${tabId}-panel`
  useFocusOnActivation(tabDomId(activeId), panelDomId(activeId))

  function closeOnEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape' || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    if (!isPasting) onClose()
  }

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset's legend can't share a row with the close button.
    <div
      role="group"
      aria-labelledby={`${id}-title`}
      data-widget-panel
      tabIndex={-1} // Or a press beside its fields would focus the document around it.
      onKeyDown={closeOnEscape}
      className="outline-hidden"
    >
      <div className="flex items-center justify-between pt-2 pr-2 pl-4">
        <p id={`${id}-title`} className="type-heading">
          {COPY.WIDGET_AUTHORING_TITLE}
        </p>
        <CloseButton
          label={COPY.WIDGET_AUTHORING_CLOSE_LABEL}
          disabledReason={isPasting ? COPY.WIDGET_AUTHORING_CLOSE_PENDING_TITLE : undefined}
          onClose={onClose}
        />
      </div>
      <SegmentedTabs
        {...{ tabs, activeId, tabDomId, panelDomId }}
        ariaLabel={COPY.WIDGET_AUTHORING_TABLIST_LABEL}
        appearance="underline"
        onChange={setChosenId}
        className="px-4"
      />
      {tabs.map((tab) => (
        <div
          key={tab.id}
          role="tabpanel"
          id={panelDomId(tab.id)}
          aria-labelledby={tabDomId(tab.id)}
          hidden={tab.id !== activeId}
          className="grid grid-cols-1 gap-3 p-4"
        >
          {tab.panel}
        </div>
      ))}
    </div>
  )
}

/** Focuses the active tab's text field, or else the tab. Arrow keys keep the focus on the tabs, so that they can go on. */
function useFocusOnActivation(tabDomId: string, panelDomId: string) {
  useEffect(() => {
    // A frame later: the editor renders a node's view before it attaches it to the page.
    const frame = requestAnimationFrame(() => {
      const tab = document.getElementById(tabDomId)
      if (tab?.matches(':focus-visible')) return
      const panel = document.getElementById(panelDomId)
      const field = panel?.querySelector('textarea')
      field?.setSelectionRange(field.value.length, field.value.length) // It may hold a text to go on with.
      ;(field ?? tab)?.focus()
      panel?.scrollIntoView?.({ block: 'nearest' }) // Optional call: unit tests run without layout.
    })
    return () => cancelAnimationFrame(frame)
  }, [tabDomId, panelDomId])
}
