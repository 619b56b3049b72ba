export type ChatModel = {
  readonly id: string
  readonly provider: string
  readonly label: string
  readonly costTooltip: string | null
}

export type ModelPreset = {
  readonly id: string
  readonly label: string
  readonly description: string
  readonly modelLabel: string | null
  readonly badge: string | null
}

/** The language models that a chat may use. */
export type ModelCatalog = {
  /** Null: the default. */
  readonly modelId: string | null
  /** The chosen model's label, when it is no longer offered. */
  readonly unavailableModelLabel: string | null
  readonly defaultLabel: string | null
  readonly groups: readonly {
    readonly provider: string
    readonly label: string
    readonly models: readonly ChatModel[]
  }[]
  readonly presets: readonly ModelPreset[]
}
