import type { ComponentProps, ComponentType, ReactNode } from 'react'
import type { PortalChart } from '../items/chart-from-rows'
import type { ChartAnswer } from '../items/portal-charts'
import type { KindRow } from '../items/rows-as-kinds'
import type { PortalFile } from '../reads/portal-doors'
import type { ShownField } from '../record-words/shown-field'

// What the blocks of a portal draw with. The host of a portal hands it in, since its links and actions differ.

export type PortalLink = ComponentType<ComponentProps<'a'> & { href: string }>

export type PortalBadge = ComponentType<{ children: ReactNode }>

export type PortalFiles = ComponentType<{ files: readonly Pick<PortalFile, 'file_id' | 'name'>[]; size: 'sm' | 'md' }>

/** What can be done about a failure, beside the words that tell it. */
export type ErrorMenu = ComponentType<{ error: string; operation: string }>

export interface ListParts {
  readonly link: PortalLink
  readonly badge: PortalBadge
  readonly files: PortalFiles
}

export interface ChartPartProps {
  readonly block: PortalChart | ChartAnswer
  readonly subject: string | undefined
  readonly tableName: string
  readonly fields: readonly ShownField[]
  readonly centerValue: boolean
}

export interface KindItemProps {
  readonly rows: readonly KindRow[]
  /** Stands before the id in the address of a row's record. */
  readonly recordPrefix: string
  /** The organization's time zone. */
  readonly zone: string | null
  readonly link: PortalLink
}

interface ItemTableRow {
  readonly id: string
  readonly href: string
  /** A text for each column. */
  readonly cells: readonly string[]
}

export interface ItemTableProps {
  readonly label: string
  readonly columns: readonly { readonly key: string; readonly label: string }[]
  readonly rows: readonly ItemTableRow[]
  readonly link: PortalLink
}

export interface ItemParts extends ListParts {
  readonly errorMenu: ErrorMenu
  /** Draws a notice in place of an item that throws. */
  readonly boundary: ComponentType<{ boundary: string; relation: string; what: string; children: ReactNode }>
  readonly chart: ComponentType<ChartPartProps>
  /** Content of another kind that the organization has placed on the portal. */
  readonly placedBlock: ComponentType<{ block: unknown }>
  readonly kindItem: ComponentType<KindItemProps>
  readonly itemTable: ComponentType<ItemTableProps>
}
