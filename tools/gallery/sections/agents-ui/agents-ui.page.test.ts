import { TIER_RENDERERS } from '@quendal/agents-ui/receipts/tier-renderers'
import { atRest } from '@quendal/design-system/layers/testing/hands'
import { expect } from 'vitest'
import { page } from 'vitest/browser'
import { checkSections } from '../../testing/check-sections'

// What isn't drawn yet has no problems to find.
await Promise.all(TIER_RENDERERS.map(([, renderer]) => renderer.preload()))
await checkSections(({ group }) => group === 'agents-ui', {
  'a reference’s preview': [
    'directives',
    async () => {
      const card = page.getByRole('link', { name: 'Open Warehouse assistant' })
      await expect.element(card).toBeInTheDocument()
      card.element().scrollIntoView({ block: 'center' })
      await (await atRest(card)).hover()
    },
  ],
})
