/**
 * The process whose employees the colleague picker offers. Setting it may select the user again,
 * so a screen does that before it starts, or it would load once for each selection.
 */
export const RECORD_PROCESS = 'PAY_CADASTRO';
