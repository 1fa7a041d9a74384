/*
 * Hands one host object down the React tree, so that components below can draw blocks and values
 * without importing the app. The provider also passes the host's directives to the icons package,
 * and the hook reads the same host back. The provider must stand above whatever calls the hook.
 */
import type { PackageKindRegistry } from '@quendal/content-ir/registry'
import { DirectiveHostProvider } from '@quendal/icons/directives'
import { sharedContext } from '@quendal/kit/shared-context'
import type { Block } from '@quendal/rich-content/block'
import { type ComponentProps, type ReactNode, use } from 'react'
import type { ComponentResolver } from './component-resolver'

/** What draws blocks and values for the components below. */
export interface ContentIrRenderHost {
  /** The platform whose components are looked for. */
  readonly platform: string
  readonly kinds: PackageKindRegistry
  readonly components: ComponentResolver
  reportError(fields: Readonly<Record<string, unknown>> & { readonly message: string }): void
  renderBlock(block: Block): ReactNode
  renderValue(shown: { value: unknown; kind?: string | null; note?: ReactNode; footer?: boolean }): ReactNode
  renderShimmer?(text: string): ReactNode
  renderNotice?(notice: ReactNode): ReactNode
  readonly directives?: ComponentProps<typeof DirectiveHostProvider>['host']
}

const RenderContext = sharedContext<ContentIrRenderHost | null>('@quendal/content-ir/render-host', null)

/**
 * One frozen object serves hosts without directives, so the inner provider gets the same reference
 * at each render; a literal in the JSX would be a new one each time.
 */
const NO_DIRECTIVES = Object.freeze({})

export function ContentIrRenderProvider({ host, children }: { host: ContentIrRenderHost; children?: ReactNode }) {
  return (
    <RenderContext value={host}>
      <DirectiveHostProvider host={host.directives ?? NO_DIRECTIVES}>{children}</DirectiveHostProvider>
    </RenderContext>
  )
}

/**
 * The context defaults to null, so a missing provider fails here with a clear message and callers
 * need no null check.
 */
export function useContentIrRender(): ContentIrRenderHost {
  const host = use(RenderContext)
  if (host) return host
  throw new Error(
    '[content-ir/component-binding] No ContentIrRenderProvider stands above this component. Mount one at the app root with the host adapter (kind definitions, component resolver, renderBlock, renderValue, reportError).',
  )
}
