/** Put into each bridge script's world by the window layer. */
declare const bridgeWorld: import('@quendal/window-layer/port/bridge-world').BridgeWorld
