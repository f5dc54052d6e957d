export enum Priority {
    Highest,
    High,
    Middle,
    Low,
    Lowest
}

interface Task {
    name: string;
    callback: () => unknown;
}

const queues: Task[][] = [[], [], [], [], []];
let isArmed = false;

/**
 * Queues background work. Each turn of the event loop starts one task, the most urgent first, so that the process
 * stays responsive. A task that waits for something doesn't hold up the next ones. The name appears when the task fails.
 */
export function scheduleTask(name: string, priority: Priority, callback: () => unknown): void {
    (queues[priority] ?? queues[Priority.Lowest]!).push({ name, callback });
    arm();
}

function arm(): void {
    if (isArmed) return;
    isArmed = true;
    setTimeout(run, 0);
}

async function run(): Promise<void> {
    isArmed = false;
    const task = queues.find(queue => queue.length)?.shift();
    if (!task) return;
    try {
        await task.callback();
    } catch (error) {
        console.error('scheduled task error', task, error);
    }
    arm();
}
