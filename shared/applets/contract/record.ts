// An applet as its host reads it from the database. What fits none of these types never gets past that reader.
import type { EntitySourceAlias } from '@quendal/data/entity'

/** The layouts that an applet without code may name. */
export const LAYOUT_KINDS = ['form', 'form_to_chat', 'chat', 'centered_input', 'chat_with_history', 'widget'] as const
export type LayoutKind = (typeof LAYOUT_KINDS)[number]

/** The tints behind a layout's icon. */
export const LAYOUT_ACCENTS = ['primary', 'info', 'success', 'warning', 'destructive', 'neutral'] as const
export type LayoutAccent = (typeof LAYOUT_ACCENTS)[number]

export interface LayoutOptions {
  readonly title?: string
  readonly hideTitle?: boolean
  readonly intro?: string
  readonly accent?: LayoutAccent
  /** A message that the person has to pass first. */
  readonly gate?: { readonly message: string; readonly continueLabel?: string }
  /** The first turns, ready to be sent. */
  readonly suggestions?: readonly string[]
  readonly placeholder?: string
  readonly submitLabel?: string
  readonly runLabel?: string
  readonly followUp?: boolean
  readonly messageBox?: boolean
  readonly showInputs?: boolean
  readonly autoRun?: boolean
  readonly compact?: boolean
  readonly response?: 'stream' | 'window'
}

/** What an applet without code is drawn as. */
export interface AppletLayout {
  readonly kind: LayoutKind
  /** The alias of the job that it runs. */
  readonly job: string
  readonly options?: LayoutOptions
}

export interface AppletPage {
  readonly path: string
  readonly title: string
  /** Empty for a page that is drawn by `space`. */
  readonly file: string
  /** The path of the page above it. */
  readonly parent?: string
  /** The id of a space page. */
  readonly space?: string
}

/** One of the applet's AI jobs. */
export interface AppletJob {
  /** What the applet calls it. */
  readonly alias: string
  /** What the agent service calls it. */
  readonly key: string
}

/** A table that is made when the first row is saved. */
export interface NewTableSource {
  readonly alias: string
  readonly new_table: { readonly name: string; readonly fields: readonly unknown[]; readonly [member: string]: unknown }
}

export interface TableSource {
  readonly alias: string
  readonly table_id: string
  readonly organization_id: string
  /** What people outside the organization may see. */
  readonly visitors?: Readonly<Record<string, unknown>>
}

/** The saved answers of one kind. `entity` repeats the kind's name. */
export interface KindSource {
  readonly alias: string
  readonly kind: string
  readonly entity: string
  readonly organization_id?: string
}

/** The platform's own records of one type. */
export interface EntitySource {
  readonly alias: string
  /** The type's token. */
  readonly entity: string
  readonly kind?: undefined
  readonly organization_id?: string
  readonly view?: EntitySourceAlias['view']
}

export type AppletSource = NewTableSource | TableSource | KindSource | EntitySource

export interface AppletRecord {
  readonly id: string
  readonly version: number
  readonly organizationId: string
  readonly slug: string
  readonly published: boolean
  /** The texts of its files, by path. */
  readonly files: Readonly<Record<string, string>>
  /** The path of the file that runs; may be empty. */
  readonly entry: string
  /** Modules that its code always gets. A stored applet can't choose anything else of what its code may import. */
  readonly scope: { readonly entries?: readonly string[] }
  readonly pages: readonly AppletPage[]
  readonly mandates: readonly AppletJob[]
  readonly sources: readonly AppletSource[]
  readonly parentId: string | null
  readonly surfaceName: string
  /** Null whenever the entry can run. */
  readonly layout: AppletLayout | null
}
