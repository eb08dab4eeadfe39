globalThis.bridgeAtStart = Object.keys(shellBridge).sort()
