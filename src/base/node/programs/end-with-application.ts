import { type ChildProcess, spawn } from 'node:child_process';
import { HAS_GROUPS } from './end-program.ts';

/**
 * Remembers process groups and their folders by the lines that it reads. When no more lines can come, because the application has gone,
 * it ends the groups that are left and removes the folders.
 */
const KEEPER = `
while read -r sign pid folder; do
    if [ "$sign" = + ]; then
        set -- "$@" "$pid" "$folder"
    else
        left=$#
        while [ $left -gt 0 ]; do
            [ "$1" = "$pid" ] || set -- "$@" "$1" "$2"
            shift 2
            left=$((left - 2))
        done
    fi
done
[ $# = 0 ] && exit
end() {
    signal=$1
    shift
    while [ $# -gt 0 ]; do
        kill -$signal "-$1"
        shift 2
    done
}
end TERM "$@"
sleep 2
end KILL "$@"
while [ $# -gt 0 ]; do
    [ -z "$2" ] || rm -rf -- "$2"
    shift 2
done
`;

let keeper: ChildProcess | undefined;

function tell(line: string): void {
    if (!keeper) {
        // In a group of its own: it outlives whatever ends this process.
        keeper = spawn('sh', ['-c', KEEPER], { stdio: ['pipe', 'ignore', 'ignore'], detached: true });
        keeper.on('error', () => {});
        keeper.stdin!.on('error', () => {});
        // Nobody waits for it.
        keeper.unref();
        (keeper.stdin as unknown as { unref(): void }).unref();
    }
    keeper.stdin!.write(`${line}\n`);
}

/**
 * A program's group, and the folder that it works with, must not outlive this process, even if that is killed. The answer takes it back.
 * Does nothing where there are no groups, or when the program could not be started.
 */
export function endWithApplication({ pid }: ChildProcess, folder = ''): () => void {
    if (!HAS_GROUPS || pid === undefined) return () => {};
    tell(`+ ${pid} ${folder}`);
    return () => tell(`- ${pid}`);
}
