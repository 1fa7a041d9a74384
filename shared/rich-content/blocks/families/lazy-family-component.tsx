/*
 * Makes components that look up and load their family's view when first drawn. The loader runs the
 * host's registrations, waits for the host if the family is still unknown, then asks for the named
 * view. Until that resolves, a suspense boundary shows a frame with the family's minimum height.
 */
import { lazyWithRecovery, SteadySuspense } from '@quendal/kit/lazy'
import { awaitHostLoader } from '@quendal/rich-content/loader'
import type { ComponentType, FunctionComponent, ReactNode } from 'react'
import { BlockLoadingFrame } from '../failures'
import { blockFamily, familyFrameClassName, familyMinHeight, loadFamilyView } from './block-families'
import { ensureHostBlockRegistrations } from './host-registrations'
import { UnregisteredFamilyBlock } from './unregistered-family-block'

interface LoadingFallback {
  loadingFallback?: ReactNode
}

/**
 * A view of a family, which is looked up when the view is first drawn. `Fallback` is drawn where nobody has registered the
 * family.
 */
export function lazyFamilyComponent<Props extends object>(
  family: string,
  exportName: string,
  Fallback?: ComponentType<Props>,
): FunctionComponent<Props & LoadingFallback> {
  const View = lazyWithRecovery<Props>(async () => {
    ensureHostBlockRegistrations()
    // A family that is already known skips this wait. The view is asked for either way, and its
    // absence is what leads to the fallback.
    if (!blockFamily(family)) await awaitHostLoader()
    const view = await loadFamilyView(family, exportName)
    if (view) return { default: view as unknown as ComponentType<Props> }
    console.warn(
      `[@quendal/rich-content] No host registered the "${family}" block family, so its blocks show "Can't show this block here" (or the failure body where the host opted in).`,
    )
    return { default: Fallback ?? (() => <UnregisteredFamilyBlock family={family} />) }
  })

  // `loadingFallback` is taken out here, so the view never gets it as a prop. Null counts as not
  // given.
  function FamilyView({ loadingFallback, ...props }: Props & LoadingFallback) {
    const frame = (
      <BlockLoadingFrame
        family={family}
        minHeight={familyMinHeight(family)}
        marginClassName={familyFrameClassName(family)}
      />
    )
    return (
      <SteadySuspense fallback={loadingFallback ?? frame}>
        <View {...(props as unknown as Props)} />
      </SteadySuspense>
    )
  }
  FamilyView.displayName = `Lazy(${exportName})`
  return FamilyView
}
