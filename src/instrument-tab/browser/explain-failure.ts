const EXPLANATIONS: Record<string, string> = {
    'not connected': 'The instrument is not connected'
};

/** Why something could not be sent, for the user. */
export const explainFailure = ({ message }: Error): string => EXPLANATIONS[message] ?? message;
