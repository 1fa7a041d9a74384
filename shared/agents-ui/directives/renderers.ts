import { type DecodedDirective, type DirectiveClass, directiveKind } from '@quendal/content-ir/directives'
import { globalSlot } from '@quendal/kit/global-slot'
import type { ComponentType } from 'react'

export type DirectiveRenderer = ComponentType<{ directive: DecodedDirective }>

const renderers = () =>
  globalSlot('quendal.content-ir.directive-renderers', () => ({
    bySlug: new Map<string, DirectiveRenderer>(),
    byClass: new Map<DirectiveClass, DirectiveRenderer>(),
  }))

/** Draws all directives of a class, or those of one noun, in place of the general view. The latest one counts. */
export function registerDirectiveRenderer(
  directiveClass: DirectiveClass,
  renderer: DirectiveRenderer,
  noun?: string,
): void {
  if (noun === undefined) renderers().byClass.set(directiveClass, renderer)
  else renderers().bySlug.set(directiveKind(directiveClass, noun), renderer)
}

type Named = Pick<DecodedDirective, 'slug' | 'directiveClass'>

export const directiveRendererFor = ({ slug, directiveClass }: Named): DirectiveRenderer | undefined =>
  renderers().bySlug.get(slug) ?? renderers().byClass.get(directiveClass)
