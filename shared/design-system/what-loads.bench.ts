/*
 * Measures what a page has to load for one piece of the design system. Each benchmark bundles a
 * one-line entry, takes the list of modules in it, and reports how many have a path that should
 * not be there, next to the figure 0. The first does so for a dynamic import of the whole system,
 * the rest for one named export each, taken from the table of pages.
 */
import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

/**
 * Shared by the rows whose component should bring in no overlay at all. The slashes matter:
 * "overlays/dialog/" matches and "overlays/dialog-hosts" does not. Leave out the g flag, because
 * test() would then remember its position from one path to the next and skip matches.
 */
const OVERLAYS =
  /react-(dialog|popover|menu)|cmdk|overlays\/(dialog\/|popover\/|sheet|alert-dialog)|menus\/(dropdown-menu|command)\//

/**
 * Each row holds the words for the title, the export, its module under the design system, the
 * pattern of unwanted paths, and those paths in words. The export must exist in that module, since
 * both go straight into the entry's source. A pattern can spare some modules of a folder: the
 * summary card's refuses "/forms/" but lets "/forms/checkbox" and "/forms/field-facts" through.
 * Whoever changes a pattern should change its words too, as nothing ties the two together.
 */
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
    /react-(popover|dialog|tooltip)|\/field-menu|field-dialogs|strip-parts/,
    'menus, dialogs, strips and tips',
  ],
  [
    'a date field',
    'DateField',
    'date-field',
    /cmdk|\/command\/|writing-field|dropdown-menu/,
    'command lists and menus',
  ],
  [
    'a summary card',
    'SummaryCard',
    'summary-card',
    /cmdk|\/command\/|\/forms\/(?!checkbox|field-facts)|react-(popover|dialog)/,
    'fields, popovers and dialogs',
  ],
  ['a property row', 'PropertyRow', 'property-row', /react-popover|\/popover\/|\/forms\//, 'popovers and fields'],
  ['a decision', 'DecisionControl', 'decision-control', /cmdk|\/command\/|writing-field|\/popover\//, 'other pickers'],
  [
    'a searched choice',
    'OptionCombobox',
    'option-combobox',
    /writing-field|date-field|dropdown-menu|-card\//,
    'other fields, menus and cards',
  ],
  [
    'colour swatches',
    'ColorSwatchRow',
    'swatch',
    /cmdk|\/command\/|writing-field|date-field|react-(popover|dialog)|\/content\//,
    'command lists, popovers, dialogs and cards',
  ],
  ['the stages of an order', 'StageSteps', 'stage-steps', OVERLAYS, 'dialogs, menus and command lists'],
  ['a checklist', 'Checklist', 'checklist', OVERLAYS, 'dialogs, menus and command lists'],
  ['cards to press', 'HueCard', 'hue-cards', OVERLAYS, 'dialogs, menus and command lists'],
  ['tall tiles', 'TileCard', 'tile-card', OVERLAYS, 'dialogs, menus and command lists'],
  [
    'document tabs',
    'DocumentTabs',
    'document-tabs',
    /cmdk|\/command\/|react-(dialog|popover)|\/forms\/|\/content\//,
    'command lists, popovers, dialogs, fields and cards',
  ],
  [
    'the actions of rows',
    'TableIconActions',
    'row-actions',
    /cmdk|\/command\/|menu-look|menu-search|item-menu\/(panel|dropdown-form|drawer)|react-(menu|popover|dialog)/,
    'menus, popovers and dialogs',
  ],
  [
    'a light table',
    'LiteTable',
    'lite-table',
    /cmdk|\/command\/|menu-look|react-(menu|dialog)|writing-field/,
    'menus, dialogs and fields',
  ],
  ['a selection bar', 'SelectionBar', 'selection-bar', OVERLAYS, 'dialogs, menus and command lists'],
  ['a list to put in order', 'ReorderList', 'reorder-list', OVERLAYS, 'dialogs, menus and command lists'],
  [
    'a form by a schema',
    'StructuredValueField',
    'structured-value-field',
    /cmdk|\/command\/|date-field|react-(popover|dialog)|\/content\//,
    'pickers, popovers, dialogs and cards',
  ],
  ['phone numbers', 'parsePhone', 'contacts/phone', /react|\.tsx$/, 'components'],
  ['a citation', 'CitationChip', 'citation', /react-popover|\/popover\//, 'the popover'],
  ['an avatar', 'Avatar', 'avatar', OVERLAYS, 'dialogs, menus and command lists'],
  ['an alert', 'Alert', 'alert', OVERLAYS, 'dialogs, menus and command lists'],
  ["a sidebar's trigger", 'SidebarTrigger', 'sidebar', OVERLAYS, 'dialogs, menus and command lists'],
  ["an organization's chip", 'OrganizationChip', 'organization-chip', OVERLAYS, 'popovers and pickers'],
  ['the host of questions', 'ConfirmDialogHost', 'dialog-hosts', OVERLAYS, 'dialogs'],
  ['the host of manual copies', 'ClipboardFallbackHost', 'dialog-hosts', OVERLAYS, 'dialogs'],
] as const

benchmark('A page that may load the whole design system later', async (row) => {
  // The import sits inside a function that is exported and not called, so the page itself needs
  // none of the system at the start. One static import of it elsewhere in the entry would spoil
  // the measurement.
  const { modules } = await bundleOf("export const load = () => import('@quendal/design-system')")
  row('modules of it that load at once', modules.filter((path) => path.startsWith('shared/design-system/')).length, 0)
})

// Runs as the file is read and registers one benchmark for each row, so a new row needs no other
// change.
for (const [what, name, module, unwanted, unwantedInWords] of PAGES) {
  benchmark(`A page that imports ${what}`, async (row) => {
    const { modules } = await bundleOf(`export { ${name} } from '@quendal/design-system/${module}'`)
    // Counts modules and not matches: a path that fits two alternatives of the pattern adds one.
    // For the citation, a path with "react-popover" and another with "/popover/" would make 2.
    row(`modules of ${unwantedInWords} it loads`, modules.filter((path) => unwanted.test(path)).length, 0)
  })
}
