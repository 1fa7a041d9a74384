import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentType, type Context, type ReactNode, use, useMemo } from 'react'
import { type PortalContainer, useOverlayContainer } from './portal-container'
import { type OpenStateProps, useOpenState } from './use-open-state'

/** What a root tells its content. Radix keeps its own to itself, and the escape stack must be able to close. */
export interface OverlayRoot {
  readonly open: boolean
  setOpen(open: boolean): void
}

export type OverlayRootContext = Context<OverlayRoot | null>

/** One for each family: a dialog's content may stand inside a menu's root, and must find its own. */
export const overlayRootContext = (family: string): OverlayRootContext =>
  sharedContext<OverlayRoot | null>(`@quendal/design-system/${family}-root`, null)

export function useOverlayRoot(props: OpenStateProps): OverlayRoot {
  const [open, setOpen] = useOpenState(props)
  return useMemo(() => ({ open, setOpen }), [open, setOpen])
}

/** A Radix root with the same props, whose open state the family's parts can read and set. */
export function createOverlayRoot<Props extends Omit<OpenStateProps, 'defaultOpen'>>(
  RootContext: OverlayRootContext,
  Primitive: ComponentType<Props>,
) {
  return function Root(props: Props) {
    const root = useOverlayRoot(props)
    return (
      <RootContext value={root}>
        <Primitive {...props} open={root.open} onOpenChange={root.setOpen} />
      </RootContext>
    )
  }
}

export interface OverlayPortalProps {
  container?: PortalContainer
  forceMount?: true
  children?: ReactNode
}

/** A Radix portal that takes its container when the family's root opens. */
export function createOverlayPortal(RootContext: OverlayRootContext, Primitive: ComponentType<OverlayPortalProps>) {
  return function Portal({ container: explicit, ...props }: OverlayPortalProps) {
    const { container, waiting } = useOverlayContainer(use(RootContext)?.open, explicit)
    return waiting ? null : <Primitive {...props} container={container} />
  }
}

/** A content part that draws its panel in the family's portal, and so mounts it for one opening. */
export function inOverlayPortal<Props extends object>(
  RootContext: OverlayRootContext,
  PrimitivePortal: ComponentType<OverlayPortalProps>,
  Panel: ComponentType<Props>,
) {
  const Portal = createOverlayPortal(RootContext, PrimitivePortal)
  return function Content({ container, ...props }: Props & { container?: PortalContainer }): ReactNode {
    return (
      <Portal container={container}>
        <Panel {...(props as Props)} />
      </Portal>
    )
  }
}
