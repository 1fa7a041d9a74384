import '@quendal/design-system/styles.css'
import { mergeClasses } from '@quendal/design-system/class-merger'
import { setClassMerger } from '@quendal/design-system/cn'

// As every page does before it draws.
setClassMerger(mergeClasses)
