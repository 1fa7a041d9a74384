/*
 * Gives the design system's tables what they need from the application: copying, a chart, a JSON
 * view, icons, menus, notices and navigation. The fixed pieces stand in one constant; the
 * component adds navigation to them and passes the whole to the host around its children.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import {
  OrvekDataTableHost,
  type OrvekDataTableHostBindings,
  type TableMenuIcon,
} from '@quendal/design-system/table-contexts'
import { IconResolver } from '@quendal/icons/by-name'
import { clientLazy } from '@quendal/kit/lazy'
import { toast } from '@quendal/kit/notify'
import { type ReactNode, useMemo } from 'react'
import { defaultPlaceMenu } from './place-menu'
import { GroupMenus, PlaceMenus } from './place-menus'

const CopyControls = clientLazy(async () => (await import('./copy-controls')).TableCopyControls)

/**
 * The tables hand over their content as data and the viewer takes it as value, so the loader
 * returns a small adapter.
 */
const JsonViewer = clientLazy<{ data: unknown }>(async () => {
  const { JsonViewer: Viewer } = await import('@quendal/rich-content/blocks/app-bindings/json-viewer')
  return ({ data }) => <Viewer value={data} readOnly />
})

const DrillChart = clientLazy(async () => (await import('./drill-chart')).DrillChart)

const MenuIcon: TableMenuIcon = ({ name, className = 'size-4' }) => (
  <IconResolver iconName={name} className={className} />
)

const BINDINGS: OrvekDataTableHostBindings = {
  CopyControls: CopyControls as OrvekDataTableHostBindings['CopyControls'],
  DrillChart: DrillChart as OrvekDataTableHostBindings['DrillChart'],
  JsonViewer,
  MenuIcon,
  ContextMenuBoundary: GroupMenus,
  createDefaultMenuContext: defaultPlaceMenu,
  notify: toast,
}

interface TableHostProps {
  /** Goes to an address that a row leads to. */
  navigate(address: string): unknown
  children?: ReactNode
}

/** Lets the tables inside copy, export, show their menus and lead to places of the application. */
export function TableHost({ navigate, children }: TableHostProps) {
  const latest = useLatestRef(navigate)
  // As long as latest stays the same object, so do the bindings, even if the parent passes a new
  // navigate function at each drawing. The function to call is looked up only when someone
  // navigates.
  const bindings = useMemo(() => ({ ...BINDINGS, navigate: (address: string) => latest.current(address) }), [latest])
  return (
    <OrvekDataTableHost value={bindings}>
      {children}
      <PlaceMenus />
    </OrvekDataTableHost>
  )
}
