import { BUILT_METHODS } from '../contract/built'
import { isScreenPath, SCREENS_METHODS } from '../contract/screens'

// A built page's view also shows our screens, where its app cannot be.
bridgeWorld.expose('companyApp', isScreenPath(location.pathname) ? SCREENS_METHODS : BUILT_METHODS)
