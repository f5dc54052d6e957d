/*
 * Gives access to the files of the model by path, and takes in new ones over several commands. A
 * transfer begins with FNAMe, grows with each DATA, and ends with END or ABORt; in between, it
 * lives in model.upload. There is one such place per model, so a second FNAMe discards the pieces
 * gathered so far. Errors from InstrumentFiles and the parameter helpers pass through as
 * CommandError.
 */
import { fromBlock, toBlock } from './message-units.ts';
import { command, type CommandContext, CommandError, numberParameter, textParameter } from './simulated-command.ts';

/**
 * DATA and END go through here, so either one without a preceding FNAMe fails with -200.
 */
const uploadOf = ({ model }: CommandContext) => {
    if (!model.upload) throw new CommandError(-200, 'No file has been named');
    return model.upload;
};

/** Files on the instrument: listed, read, and received piece by piece. */
export const FILE_COMMANDS = [
    command(':MMEMory:CATalog?', 'MMEMory:CATalog? ["<folder>"]', 'what is in a folder', context => {
        const entries = context.model.files.list(context.parameters.length ? textParameter(context, 0) : '/');
        return entries.map(entry => `"${entry}"`).join(',');
    }),
    command(':MMEMory:DATE?', 'MMEMory:DATE? "<file>"', 'year, month and day of a file', context => {
        const { date } = context.model.files.read(textParameter(context, 0));
        // getMonth counts from 0, hence the 1 added: January is sent as 1.
        return [date.getFullYear(), date.getMonth() + 1, date.getDate()].join(',');
    }),
    command(':MMEMory:TIME?', 'MMEMory:TIME? "<file>"', 'hours, minutes and seconds of a file', context => {
        const { date } = context.model.files.read(textParameter(context, 0));
        return [date.getHours(), date.getMinutes(), date.getSeconds()].join(',');
    }),
    command(':MMEMory:DELete', 'MMEMory:DELete "<file>"', 'deletes a file', context => context.model.files.delete(textParameter(context, 0))),
    command(':MMEMory:MDIRectory', 'MMEMory:MDIRectory "<folder>"', 'makes a folder', context => context.model.files.makeFolder(textParameter(context, 0))),
    command(':MMEMory:MOVE', 'MMEMory:MOVE "<from>","<to>"', 'moves a file', context =>
        context.model.files.move(textParameter(context, 0), textParameter(context, 1))
    ),
    command(':MMEMory:UPLoad?', 'MMEMory:UPLoad? "<file>"', 'a file, in a block', context =>
        toBlock(context.model.files.read(textParameter(context, 0)).data)
    ),
    command(':MMEMory:DOWNload:FNAMe', 'MMEMory:DOWNload:FNAMe "<file>"', 'begins to receive a file', context => {
        context.model.upload = { path: textParameter(context, 0), chunks: [] };
    }),
    command(':MMEMory:DOWNload:SIZE', 'MMEMory:DOWNload:SIZE <bytes>', 'announces its size', context => {
        // Parsed only so that a missing or malformed number is reported. The value isn't kept, and
        // END stores whatever has arrived.
        numberParameter(context, 0);
    }),
    command(':MMEMory:DOWNload:DATA', 'MMEMory:DOWNload:DATA <block>', 'the next piece of it', context => {
        // Pieces are joined in the order they arrive. "#15hello" adds the five bytes of "hello";
        // without a parameter, an empty piece is added.
        uploadOf(context).chunks.push(fromBlock(context.parameters[0] ?? ''));
    }),
    command(':MMEMory:DOWNload:END', 'MMEMory:DOWNload:END', 'stores it', context => {
        const { path, chunks } = uploadOf(context);
        // Written before the upload is cleared, with the time of END as the file's date. An
        // existing file of that path is replaced.
        context.model.files.write(path, Buffer.concat(chunks));
        context.model.upload = undefined;
    }),
    command(':MMEMory:DOWNload:ABORt', 'MMEMory:DOWNload:ABORt', 'forgets it', ({ model }) => {
        // Does nothing when no upload is open, whereas END would throw.
        model.upload = undefined;
    })
];
