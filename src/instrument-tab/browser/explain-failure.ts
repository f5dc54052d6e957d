const EXPLANATIONS: Record<string, string> = {
    timeout: 'The instrument is busy: another part of Brivon is talking to it',
    'not connected': 'The instrument is not connected'
};

/** Why something could not be sent, for the user. */
export const explainFailure = ({ message }: Error): string => EXPLANATIONS[message] ?? message;
