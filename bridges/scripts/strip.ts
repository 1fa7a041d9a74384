import { STRIP_METHODS } from '../contract/strip'

bridgeWorld.expose('myOrvekStrip', STRIP_METHODS)
