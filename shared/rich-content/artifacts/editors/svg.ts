/*
 * Offers the whole markup as one text field and writes it back, except over a blank source, which
 * stays unchanged.
 */
import { type BlockControlDefinition, textAt } from './definition'

export const svgSourceControl: BlockControlDefinition = {
  type: 'svg',
  parse: (source) => (source.trim() === '' ? { error: 'An empty illustration has nothing to edit.' } : { source }),
  fields: () => [{ kind: 'textarea', key: 'source', label: 'Markup' }],
  serialize: (model, source) => (source.trim() === '' ? source : textAt(model, 'source')),
}
