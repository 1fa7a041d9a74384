import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const PAGES = [
  [
    'the control button',
    'Button',
    'control-button',
    /dialog|cmdk|command|lucide/,
    'dialogs, the command menu or the icon set',
  ],
  ['the basic button', 'Button', 'button', /dialog|cmdk|command|lucide/, 'dialogs, the command menu or the icon set'],
  ['the control input', 'Input', 'control-input', /writing-field|textarea/, 'writing fields'],
  [
    'a writing field',
    'ProTextarea',
    'writing-field',
    /react-(popover|dialog|tooltip)|field-menu|field-dialogs|strip-parts/,
    'menus, dialogs, strips and tips',
  ],
  ['phone numbers', 'parsePhone', 'contacts/phone', /react|\.tsx$/, 'components'],
  ['a citation', 'CitationChip', 'citation', /react-popover|\/popover\//, 'the popover'],
] as const

for (const [what, name, module, unwanted, unwantedInWords] of PAGES) {
  benchmark(`A page that imports ${what}`, async (row) => {
    const { modules } = await bundleOf(`export { ${name} } from '@quendal/design-system/${module}'`)
    row(`modules of ${unwantedInWords} it loads`, modules.filter((path) => unwanted.test(path)).length, 0)
  })
}
