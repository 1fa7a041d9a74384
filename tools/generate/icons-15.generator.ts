// Copies the small filled icons that the design system draws. For one more, add its name here and to the indexes.
import * as radixIcons from '@radix-ui/react-icons'
import { isValidElement } from 'react'
import { copiedModule, drawingOf, licenceOf } from './icons/sources'

/**
 * `as const` keeps the literal names, so `${name}Icon` below is checked against the package's
 * exports: `Check` has to exist there as `CheckIcon`.
 */
const NAMES = [
  'ArrowLeft',
  'Check',
  'ChevronDown',
  'ChevronLeft',
  'ChevronRight',
  'ChevronUp',
  'Cross2',
  'DotsHorizontal',
  'DoubleArrowUp',
  'Enter',
  'EnvelopeClosed',
  'ExternalLink',
  'FileText',
  'LockClosed',
  'MagnifyingGlass',
  'Minus',
  'Person',
  'Plus',
] as const

const PUBLISHED = { ...radixIcons }

export default async () => {
  const icons = NAMES.map((name) => {
    const { children } = drawingOf<{ children: unknown }>(PUBLISHED[`${name}Icon`]).props
    // React passes a lone child as the element itself and several as an array. An icon of two
    // paths therefore fails this test and stops the run, instead of being copied in part.
    if (!isValidElement<{ d: string }>(children) || children.type !== 'path') {
      throw new Error(`${name}Icon is not drawn with one path.`)
    }
    // Only the path's `d` goes into the copy; its other attributes are left behind.
    return `export const ${name}Icon15 = /* @__PURE__ */ createIcon15('${children.props.d}')`
  })
  return {
    'shared/icons/icons-15/copied.generated.ts': copiedModule(
      '@radix-ui/react-icons',
      licenceOf('@radix-ui/react-icons'),
      ["import { createIcon15 } from './create-icon-15'", '', ...icons],
    ),
  }
}
