/*
 * Checks the 'rich-content' sections other than 'markdown' and 'test-suites', after loading the
 * late parts that they draw with. A further case for 'block-fields' clicks the first 'Controls'
 * button.
 */
import { button, click } from '@quendal/design-system/layers/testing/hands'
import { loadChatMarkdown, loadRichContentInline } from '@quendal/rich-content/late-parts'
import { checkSections } from '../../testing/check-sections'

// What isn't drawn yet has no problems to find.
await Promise.all([loadChatMarkdown(), import('@quendal/rich-content/code/code-block'), loadRichContentInline()])
await checkSections(({ id, group }) => group === 'rich-content' && id !== 'markdown' && id !== 'test-suites', {
  'the fields of a block': ['block-fields', () => click(button('Controls').first())],
})
