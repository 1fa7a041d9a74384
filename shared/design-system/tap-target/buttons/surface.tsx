/*
 * Carries through context what the buttons of a region stand on and which variant they take, both
 * glass where no provider says otherwise. A caller's own values come first: `useTapSurface`
 * prefers an explicit surface, and `resolveTapVariant` an explicit variant.
 */
import type { Word } from '@quendal/design-system/attributes'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

/** What the buttons of a region stand on. */
export type TapSurfaceKind = 'glass' | 'solid'
export type TapVariant = Word<'glass' | 'transparent' | 'outline' | 'solid' | 'group'>

const SurfaceContext = sharedContext<TapSurfaceKind>('@quendal/tap-target:surface', 'glass')
const DefaultVariantContext = sharedContext<TapVariant>('@quendal/tap-target:default-variant', 'glass')

export function TapSurface({ surface, children }: { surface: TapSurfaceKind; children?: ReactNode }) {
  return <SurfaceContext value={surface}>{children}</SurfaceContext>
}

export function TapDefaultVariant({ value, children }: { value: TapVariant; children?: ReactNode }) {
  return <DefaultVariantContext value={value}>{children}</DefaultVariantContext>
}

export function useTapSurface(explicit?: TapSurfaceKind): TapSurfaceKind {
  const provided = use(SurfaceContext)
  return explicit ?? provided
}

export const useTapDefaultVariant = (): TapVariant => use(DefaultVariantContext)

/** A caller's variant holds. Glass as a mere default gives way on a solid surface. */
export function resolveTapVariant(
  variant: TapVariant | undefined,
  defaultVariant: TapVariant,
  surface: TapSurfaceKind,
): TapVariant {
  // With no variant, a default of glass on a solid surface becomes transparent, while a default of
  // outline stays outline. A caller's own glass stays glass even there. A provider that sets the
  // default to glass cannot be told from the built-in default, so it gives way too.
  return variant ?? (defaultVariant === 'glass' && surface === 'solid' ? 'transparent' : defaultVariant)
}
