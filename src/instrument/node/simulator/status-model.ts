const OPERATION_COMPLETE = 1;
const EXECUTION_ERROR = 16;
const COMMAND_ERROR = 32;

const MAX_ERRORS = 20;

/** The status registers and the error queue that every instrument with common commands has. */
export class StatusModel {
    eventStatus = 0;
    eventEnable = 0;
    serviceEnable = 0;
    /** Of the operation and the questionable status, in which nothing ever happens here. */
    groupEnable = { OPERation: 0, QUEStionable: 0 };
    #errors: string[] = [];

    clear(): void {
        this.eventStatus = 0;
        this.#errors = [];
    }

    complete(): void {
        this.eventStatus |= OPERATION_COMPLETE;
    }

    addError(number: number, text: string): void {
        this.eventStatus |= number > -200 ? COMMAND_ERROR : EXECUTION_ERROR;
        if (this.#errors.length < MAX_ERRORS) this.#errors.push(`${number},"${text}"`);
        else this.#errors[MAX_ERRORS - 1] = '-350,"Queue overflow"';
    }

    nextError(): string {
        return this.#errors.shift() ?? '0,"No error"';
    }

    takeEventStatus(): number {
        const status = this.eventStatus;
        this.eventStatus = 0;
        return status;
    }

    get statusByte(): number {
        const summary = (this.#errors.length ? 4 : 0) | (this.eventStatus & this.eventEnable ? 32 : 0);
        return summary | (summary & this.serviceEnable ? 64 : 0);
    }
}
