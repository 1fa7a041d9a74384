import '@quendal/design-system/styles.css'
import { steadyHands } from '@quendal/design-system/layers/testing/hands'

steadyHands()
