// The names that rich content itself reads.

import type { ContentIrRenderHost } from '@quendal/content-ir/components'
import type { PackageKindRegistry, TableKindSource } from '@quendal/content-ir/registry'
import type { BackendClient } from '@quendal/data/rest/client'
import type { BlockIncident } from '@quendal/rich-content/blocks/failures/block-incidents'
import type { SaveRequest } from '@quendal/rich-content/blocks/table-hooks/save-source'
import type { ComponentType } from 'react'
import type { AppBindings, MarkdownStreamProps } from './blocks/app-bindings/app-record'
import type { ImagePolicy } from './host/contexts/image-policy'
import type { KindComponentIncident } from './host/diagnostics/incidents'
import type { RichContentDiagnostic } from './host/diagnostics/report'
import type { RenderBlockRenderers } from './html/sandbox/render-blocks/renderers'
import type { ComponentRegistry } from './kinds/registries'

type Stop = () => void

interface StandardLevelProps {
  source: string
  isStreaming?: boolean
  className?: string
  depthCap?: number
  variant?: string
  imagePolicy?: ImagePolicy | 'inherit'
}

declare module './host/store' {
  interface HostCapabilities {
    /** Hooks, functions and components of the application around, each with a fallback in `app-bindings`. */
    app: Partial<AppBindings>

    /** Knows the kinds. The package's own is `getPackageKindRegistry()`. */
    kindRegistry: PackageKindRegistry
    /** Knows the components that draw them. */
    componentRegistry: ComponentRegistry
    /** Draws the blocks and values of kinds. */
    contentIrHost: ContentIrRenderHost
    /** Reads the tables whose records are values. */
    loadTableKindSource(): Promise<TableKindSource>

    /** The connection to the tables of kinds. */
    kindDataClient(): BackendClient | null | undefined | Promise<BackendClient | null | undefined>
    /** Who is looking. Without it everybody counts as a member. */
    kindViewer: {
      actorId(): string | null | undefined
      /** Nothing when it cannot watch. */
      subscribe?(listener: () => void): Stop | undefined
    }
    /** Null while they aren't known. */
    kindViewerOrganizations: {
      known(): readonly string[] | null | undefined
      list?(): Promise<readonly string[]>
      subscribe(listener: () => void): Stop | null | undefined
    }
    adminLaneOpen(): boolean
    sessionReady: {
      hasSession(): boolean
      whenSessionReady(callback: () => void): Stop
    }

    captureError(diagnostic: RichContentDiagnostic): void
    reportKindComponentIncident(incident: KindComponentIncident): void
    /** Hands a block that could not be shown to those who run the platform. */
    fileBlockIncident(incident: BlockIncident): void
    /** What the embedding and its build are called in such incidents. */
    renderHost: string
    buildId: string

    /** Further origins whose pictures are the embedding's own. */
    ownOrigins: readonly string[]
    /** Gives what turns markdown into the formatted part of a copy. */
    loadMarkdownToCopyHtml(): Promise<(markdown: string) => string | Promise<string>>
    /** The address of the media behind a share link. */
    shareMediaUrl(token: string): string | null | undefined

    unifiedBlocks: boolean
    /** False keeps unified blocks off in chat. */
    unifiedBlocksInChat: boolean
    /** Blocks of chat show as markdown or as code alone. */
    unifiedChatForm: boolean

    NestedContent: ComponentType<{ source: string }>
    FullLevel: ComponentType<MarkdownStreamProps>
    /** Draws a body of prose. */
    StandardLevel: ComponentType<StandardLevelProps>
    /** Runs once in a page, before the first block is looked up. */
    ensureBlockRegistrations(): void

    /** Keeps the states that people give to blocks, in place of the package. It may answer nothing. */
    useBlockState(blockKey: string, initial: unknown): readonly [unknown, (state: unknown) => void] | null | undefined

    /** A hook: what a record is called now, and what to call it while that is unknown. */
    useRecordTitle(
      token: string,
      id: string,
    ): { readonly title?: string; readonly fallback?: string } | null | undefined
    /** What opens a record of this type in the page itself; nothing for a type that only opens outside. */
    opensRecordInPlace(token: string): ((id: string, name: string) => unknown) | null | undefined

    /** Draws what framed pages ask for. */
    renderBlockRenderers: RenderBlockRenderers

    /** A hook: what saves a block's rows as a table. Blocks offer that only where it answers something. */
    useOpenSaveToTable(): ((source: SaveRequest) => unknown) | null | undefined
    /** A hook: what opens a table. */
    useOpenDataTable(): (tableId: string) => unknown
    /** A hook: the embedding's further ways into tables. */
    useTableDoors(): unknown

    /** What the embedding calls itself, as in "can't be shown in Harbor Desk yet". */
    appName: string
    /** The address of the record that a conversation's kind belongs to. */
    webRecordUrl(record: { conversationId?: string; messageId?: string }): string | null | undefined
  }
}
