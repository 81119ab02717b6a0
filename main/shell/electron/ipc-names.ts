/** The preload repeats these names, since a sandboxed preload cannot import anything. */
export type IpcName = 'hub:begin' | 'hub:call' | 'hub:read' | 'hub:send' | 'hub:push'
