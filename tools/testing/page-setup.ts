import '@quendal/design-system/styles.css'
import { steadyClicks } from '@quendal/design-system/layers/testing/hands'

steadyClicks()
