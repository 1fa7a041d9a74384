// The lazily loaded chunk of the icon set. Pages also import single icons from the package; were the package
// itself the target of the dynamic import, the bundler would put all of it into their first chunk.
import * as iconSet from 'lucide-react'

export default { ...iconSet }
