import { z } from 'zod'
import { readableList } from '../../../bridge/readable-list'
import { SAVED_VIEW_TYPES } from '../../../bridge/tasks/saved-views'

const savedViewSchema = z.object({
  id: z.string().refine((id) => id.trim() !== ''),
  name: z.string(),
  viewType: z.enum(SAVED_VIEW_TYPES),
  filters: z.record(z.string(), z.union([z.string(), z.string().array()]).catch('')).catch({}),
})
const viewsSchema = z.object({ views: readableList(savedViewSchema) })
const namedSchema = z.object({ view: savedViewSchema.pick({ id: true }) })
const createdSchema = z.object({ view: savedViewSchema.pick({ id: true, viewType: true }) })

/** A named view of a space's tasks, which belongs to one person. */
export type SavedView = Readonly<z.infer<typeof savedViewSchema>>
export type SavedViewType = SavedView['viewType']
export type CreatedView = Pick<SavedView, 'id' | 'viewType'>

export function savedViewsOf(body: unknown): readonly SavedView[] {
  return viewsSchema.safeParse(body).data?.views ?? []
}

/** Of a view that was created or renamed. Undefined for an answer that doesn't confirm it. */
export function readSavedViewId(body: unknown): string | undefined {
  return namedSchema.safeParse(body).data?.view.id
}

/** Undefined for an answer that names no view which this app knows. */
export function readCreatedSavedView(body: unknown): CreatedView | undefined {
  return createdSchema.safeParse(body).data?.view
}
