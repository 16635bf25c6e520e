export const createModel = () => ({})
export type Model = ReturnType<typeof createModel>
