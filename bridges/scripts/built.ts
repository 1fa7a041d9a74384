import { BUILT_METHODS } from '../contract/built'

bridgeWorld.expose('companyApp', BUILT_METHODS)
