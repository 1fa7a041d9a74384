import '@quendal/design-system/styles.css'
import { OrvekJson } from '@quendal/rich-content/json/viewer'
import { createRoot } from 'react-dom/client'

const text = await (await fetch('/long.json')).text()
createRoot(document.body).render(<OrvekJson label="Long" text={text} />)
