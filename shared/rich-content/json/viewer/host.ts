// An embedding page may give the JSON views richer pieces than their own. Each reader does without what is missing.
import { createNotifyingCopier, type NotifyingCopyOptions, notifyCopyResult } from '@quendal/kit/clipboard'
import { globalSlot } from '@quendal/kit/global-slot'
import { createRevisionStore } from '@quendal/rich-content/contexts/revisions'
import type { ComponentType, ReactNode } from 'react'
import type { JsonViewContext } from './context'

type Fields = Readonly<Record<string, unknown>>
type Bag = Fields & { children?: ReactNode }
type CopyTone = 'success' | 'error'

export interface JsonPathBookmark {
  readonly id: string
  readonly path: string
  readonly segments: readonly { readonly type: 'key' | 'index'; readonly value: string }[]
  readonly name: string
  readonly description: string
  /** In milliseconds since 1970. */
  readonly createdAt: number
}

export interface SettingDescriptor {
  readonly feature: string
  readonly key: string
}

export interface KeptSetting {
  readonly value: unknown
  /** Whether the person has ever set it. */
  readonly modified: boolean
  setValue(value: unknown): unknown
}

interface JsonViewerHost {
  copyNotify(message: string, tone: CopyTone): unknown
  readonly bookmarks: {
    load(): readonly JsonPathBookmark[]
    save(list: readonly JsonPathBookmark[]): unknown
  }
  readonly CopyButtons: ComponentType<Fields>
  /** Stands around data of a kind. */
  readonly KindDataGate: ComponentType<Bag>
  readonly ErrorMenu: ComponentType<{ error: unknown; state?: string }>
  readonly StructuredValueView: ComponentType<{ value: unknown }>
  readonly ContextMenu: ComponentType<Bag>
  readonly BookmarkManager: ComponentType<Fields>
  readonly KindView: ComponentType<{ ctx: JsonViewContext }>
  readonly ShrinkView: ComponentType<Fields>
  readonly KindValueFrontDoor: ComponentType<Fields>
  readonly Link: ComponentType<Bag>
  useIsAdmin(): boolean
  /** Keeps a number of the person's. */
  useSetting(setting: SettingDescriptor): KeptSetting
  /** Asks a provider whether it takes a schema. */
  checkOutputSchema(schema: unknown): Promise<unknown>
}

const slot = () =>
  globalSlot('quendal.rich-content.json-viewer-host', () => ({
    host: {} as Partial<JsonViewerHost>,
    /** The saved paths, as long as nothing else keeps them. */
    pageBookmarks: [] as readonly JsonPathBookmark[],
    /** Whether the browser couldn't store them when they last changed. */
    isStorageBehind: false,
    copy: undefined as ReturnType<typeof createNotifyingCopier> | undefined,
  }))

export const jsonViewerHost = (): Partial<JsonViewerHost> => slot().host

export const jsonViewerPage = slot

/** Bumped by whoever changes the host record, so that open views are drawn with it. */
export const jsonViewerRevision = createRevisionStore()

export function notifyJsonCopy(message: string, tone: CopyTone = 'success'): unknown {
  const { copyNotify } = jsonViewerHost()
  return copyNotify ? copyNotify(message, tone) : notifyCopyResult(message, tone)
}

export function copyFromJsonViewer(
  text: string,
  successMessage?: string,
  options?: NotifyingCopyOptions,
): Promise<boolean> {
  const page = slot()
  page.copy ??= createNotifyingCopier(notifyJsonCopy)
  return page.copy(text, successMessage, options)
}
