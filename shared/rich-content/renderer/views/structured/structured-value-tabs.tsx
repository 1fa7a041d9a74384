import { clientLazy } from '@quendal/kit/lazy'
import { loadStructuredValueTabs } from '@quendal/rich-content/late-parts'
import { PlainValueTabs } from '../../../blocks/plain-faces'

/** A value with the ways to its source and its problems. Without them it is still shown. */
export const StructuredValueTabs = clientLazy(loadStructuredValueTabs, {
  placeholder: PlainValueTabs,
  missing: PlainValueTabs,
})
