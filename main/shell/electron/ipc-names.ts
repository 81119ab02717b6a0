/** The preload spells these out again, since a sandboxed one can import nothing. */
export type IpcName = 'hub:begin' | 'hub:call' | 'hub:read' | 'hub:send' | 'hub:push'
