import { whenStill } from '@quendal/design-system/layers/testing/hands'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { afterEach, expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { checkSections } from '../../testing/check-sections'
import { SampleArtifact } from './artifacts'
import { ARTIFACT_SAMPLES } from './sample'

await checkSections(({ group }) => group === 'artifacts')

afterEach(() => document.documentElement.removeAttribute('class'))

const LOADING = '[aria-busy=true], [data-block-loading], [data-kind-loading], [data-code-block-loading]'

test.for(ARTIFACT_SAMPLES.map((sample) => [sample.title, sample] as const))(
  '%s in an answer and in a canvas: an accessibility check finds nothing',
  async ([, sample]) => {
    const { container } = await render(<SampleArtifact sample={sample} shape="narrow" />)
    await expect.poll(() => container.querySelector('[aria-label=Canvas]')).not.toBeNull()
    await expect.poll(() => container.querySelector(LOADING)).toBeNull()
    // A card that still fades in is paler than it will be.
    await whenStill()
    for (const theme of ['light', 'dark']) {
      document.documentElement.className = theme
      // Each place is checked by itself: both show the same artifact, so their landmarks may have the same names.
      for (const place of container.querySelectorAll('[data-answer], [aria-label=Canvas]')) {
        expect(await accessibilityProblems(place)).toEqual([])
      }
    }
  },
)
