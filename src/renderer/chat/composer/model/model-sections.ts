import type { ChatModel, ModelCatalog } from '../../../../bridge/chat/model-catalog'
import { CHAT_COPY } from '../../chat-copy'

/** The provider of the platform's own routing between models. */
export const SMART_ROUTING = 'smart-routing'
const NO_CHOICE_LABEL = CHAT_COPY.defaultModel

export type ModelRow = {
  /** Null for the default. */
  readonly id: string | null
  readonly label: string
  readonly detail: string | null
  readonly title: string | null
  /** Whose mark it shows. */
  readonly provider: string | null
}

export type ModelSection = {
  /** Null, like `provider`, for the first section: the default and the presets. */
  readonly heading: string | null
  readonly provider: string | null
  readonly rows: readonly ModelRow[]
}

export function modelSections({ defaultLabel, presets, groups }: ModelCatalog): ModelSection[] {
  const models = groups.flatMap((group) => group.models)
  /** What a row shows of the model that stands behind it. */
  const behind = (modelLabel: string | null) => ({
    detail: modelLabel && shortModelLabel(modelLabel),
    provider: models.find(({ label }) => label === modelLabel)?.provider ?? null,
  })
  const lead: ModelRow[] = [
    { id: null, label: NO_CHOICE_LABEL, title: null, ...behind(defaultLabel) },
    ...presets.map(({ id, label, description, modelLabel, badge }) => ({
      id,
      label,
      title: description || null,
      ...(badge ? { detail: badge, provider: null } : behind(modelLabel)),
    })),
  ]
  return [
    { heading: null, provider: null, rows: lead },
    ...groups.map(({ label, provider, models }) => ({ heading: label, provider, rows: models.map(modelRow) })),
  ]
}

export function chosenLabel(catalog: ModelCatalog): string {
  const { modelId } = catalog
  const row = modelSections(catalog)
    .flatMap(({ rows }) => rows)
    .find(({ id }) => id === modelId)
  return row?.label ?? modelId ?? NO_CHOICE_LABEL
}

export function unavailableNotice({ unavailableModelLabel }: ModelCatalog): string | null {
  return unavailableModelLabel && CHAT_COPY.modelGone(unavailableModelLabel)
}

function modelRow({ id, label, provider, costTooltip }: ChatModel): ModelRow {
  return {
    id,
    label: shortModelLabel(label),
    detail: null,
    title: costTooltip ? `${costTooltip} (${id})` : id,
    provider,
  }
}

/** Without the provider that some labels start with: "Birch Labs: Birch 4" is "Birch 4". */
function shortModelLabel(label: string): string {
  return label.replace(/^[^:]+:\s+(?=\S)/, '')
}
