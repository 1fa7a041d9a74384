import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { AppWindowGlyph, ExternalLinkGlyph, PanelRightOpenGlyph, WrenchGlyph } from '@quendal/icons/glyphs'
import type { ReactElement, ReactNode } from 'react'

interface OpenWay {
  readonly label: string
  readonly icon?: ReactNode
  onSelect(): unknown
}

export interface OpenWays {
  onOpenCanvas?(): unknown
  onOpenWindow?(): unknown
  readonly href?: string
  onToolAdmin?(): unknown
  readonly extra?: readonly OpenWay[]
}

export interface OpenControlMenuProps {
  trigger: ReactElement
  ways: OpenWays
  onNewTab?(): unknown
  onOpenChange?(open: boolean): void
}

const given = (label: string, icon: ReactNode, onSelect: OpenWay['onSelect'] | undefined): OpenWay[] =>
  onSelect ? [{ label, icon, onSelect }] : []

const rowOf = ({ label, icon, onSelect }: OpenWay) => (
  <DropdownMenuItem key={label} onSelect={() => onSelect()}>
    {icon}
    {label}
  </DropdownMenuItem>
)

/** The ways to open something. It is mounted by the press that wants it, and so is open from the start. */
export function OpenControlMenu({ trigger, ways, onNewTab, onOpenChange }: OpenControlMenuProps) {
  const rows = [
    ...given('Open in canvas', <AppWindowGlyph />, ways.onOpenCanvas),
    ...given('Open window', <PanelRightOpenGlyph />, ways.onOpenWindow),
    ...given('Open in new tab', <ExternalLinkGlyph />, onNewTab),
    ...(ways.extra ?? []),
  ]
  const admin = given('Tool admin', <WrenchGlyph />, ways.onToolAdmin)
  return (
    <DropdownMenu defaultOpen onOpenChange={onOpenChange}>
      <DropdownMenuTrigger asChild>{trigger}</DropdownMenuTrigger>
      <DropdownMenuContent align="end" onClick={(event) => event.stopPropagation()}>
        {rows.map(rowOf)}
        {rows.length > 0 && admin.length > 0 && <DropdownMenuSeparator />}
        {admin.map(rowOf)}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
